/** Watches and followed logs go on for as long as somebody listens, and may be silent all the while. */
export const isEndless = (path: string): boolean =>
  /[?&](?:watch|follow)=(?:1|true)(?:&|$)/.test(path);
