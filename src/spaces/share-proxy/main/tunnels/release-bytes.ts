/**
 * Gives back the memory of bytes that nobody will read again. The garbage collector lets tens of megabytes of them
 * lie about before it comes. Bytes that share their memory with others stay.
 */
export const releaseBytes = ({ buffer, byteLength }: Uint8Array<ArrayBuffer>): void => {
  if (buffer.byteLength === byteLength) {
    buffer.transfer(0);
  }
};
