import loadAssembler from 'wabt'

/** Turns WebAssembly's text form into its binary one. The file's name is for the errors. */
export const assemble = async (file: string, text: string) =>
  (await loadAssembler()).parseWat(file, text).toBinary({}).buffer
