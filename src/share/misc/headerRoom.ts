/**
 * How many bytes of headers a server of books takes. A book's scripts may set all the cookies that a browser keeps for
 * a host, 180 of 4 kB, and every later request to that host brings them, whatever its port.
 */
export const HEADER_ROOM = 1024 ** 2
