const encode = (text: string): string =>
  btoa(Array.from(new TextEncoder().encode(text), (byte) => String.fromCharCode(byte)).join(""));

/** Holds texts as Base64 of their UTF-8 bytes. */
export const base64 = {
  encode,

  /** Throws when the bytes are no text. */
  decode: (encoded: string): string =>
    new TextDecoder("utf-8", { fatal: true, ignoreBOM: true }).decode(
      Uint8Array.from(atob(encoded), (character) => character.charCodeAt(0)),
    ),

  /** For URLs and file names: with "-" and "_", and without padding. */
  urlEncode: (text: string): string =>
    encode(text).replaceAll("+", "-").replaceAll("/", "_").replaceAll("=", ""),
};
