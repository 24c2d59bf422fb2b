/** Encodes the arguments of the inner-library converter. 32 letters and digits; the program and the converter share it. */
export const CONVERTER_KEY = process.env.FOLIONIX_CONVERTER_KEY ?? 'Vb7nQ2xKe9RtL4mZc6WpY1sHd8GuJ3fA'
