/*
 * Rewrites technical error messages into sentences for users. `toPlainWords` sends a text through
 * the whole table of translations in order, each working on the result of the one before, and
 * leaves alone whatever no pattern matches. File errors share one pattern and take their meaning
 * from a lookup by code; the others have a pattern for each kind of message. As the formatters
 * call it again on texts that are already translated, no result may match a pattern of the table.
 */
import { upperFirst } from "es-toolkit";

/** What a failure of a file means, by the code that the operating system has for it. */
const failuresOfFiles: Readonly<Record<string, string>> = {
  EACCES: "you have no permission for it",
  EBUSY: "another program uses it",
  EDQUOT: "you may not use more of the disk",
  EEXIST: "it is there already",
  EIO: "the disk could not be read or written",
  EISDIR: "it is a folder",
  EMFILE: "too many files are open",
  ENOENT: "it does not exist",
  ENOSPC: "the disk is full",
  ENOTDIR: "it lies in something that is no folder",
  ENOTEMPTY: "the folder is not empty",
  EPERM: "you have no permission for it",
  EROFS: "nothing can be written there",
};

/**
 * A pattern and what to write for each match. The patterns carry the `g` flag, so that `replace`
 * changes every occurrence and not just the first. The second part is a function even where the
 * text is fixed: `adviceOnCertificates` is a constant defined below the table, and reading it
 * while the table is built would throw.
 */
type Translation = readonly [
  texts: RegExp,
  translate: (text: string, ...groups: readonly (string | undefined)[]) => string,
];

/**
 * Codes stay, since they are what the user, or who helps him, can look for. Texts come here again with each error around
 * them, so none may be translated twice.
 */
const translations: readonly Translation[] = [
  [
    /\b(E[A-Z]+): [a-z][^,:'\n]*, \w+(?: '([^'\n]+)')?(?: -> '[^'\n]+')?/g,
    (text, code = "", path) => {
      // Undefined for a code that the table lacks. The found text is then returned as it was, so
      // "EODD: some oddity, open '/notes'" stays whole.
      const meaning = failuresOfFiles[code];

      // The code moves to the end, in brackets. The pattern wants it before a colon, so it can't
      // match the result again. For a rename only the first path is kept: "EACCES: permission
      // denied, rename '/a' -> '/b'" becomes '"/a": you have no permission for it (EACCES)'.
      return meaning ? `${path ? `"${path}": ` : ""}${meaning} (${code})` : text;
    },
  ],
  [/\bfetch failed\b/g, () => "the request has failed"],
  [/\bspawn (\S+) ENOENT\b/g, (_, program) => `there is no program "${program}" (ENOENT)`],
  [
    /\bgetaddrinfo (ENOTFOUND|EAI_AGAIN) ([^\s,]+)/g,
    (_, code, host) => `there is no server ${host}, or this computer is offline (${code})`,
  ],
  [
    /\bconnect ECONNREFUSED ([^\s,]+)/g,
    (_, address) => `nobody answers at ${address} (ECONNREFUSED)`,
  ],
  [
    /\bconnect (ETIMEDOUT|EHOSTUNREACH|ENETUNREACH) ([^\s,]+)/g,
    (_, code, address) => `${address} can't be reached (${code})`,
  ],
  [
    /\bConnect Timeout Error \(attempted address(?:es)?: ([^,)]+)[^)]*\)/g,
    (_, address) => `${address} does not answer`,
  ],
  [/\b(?:Headers|Body) Timeout Error\b/g, () => "the answer takes too long"],
  [
    /\b(?:read|write) (ECONNRESET|EPIPE)\b/g,
    (_, code) => `the connection was broken off (${code})`,
  ],
  [/\b(?:socket hang up|other side closed)\b/g, () => "the connection was broken off"],
  [
    /\bUnexpected token '<', .* is not valid JSON/g,
    () =>
      "a web page came in place of an answer, perhaps from a proxy or the login page of a network",
  ],
  [
    /; if the root CA is installed locally, try running Node\.js with --use-system-ca/g,
    () => adviceOnCertificates,
  ],
  // What our own services say among themselves
  [
    /\b(?:Cannot find|Missing) cluster with id="[^"]*"/g,
    () => "this cluster is no longer in the navigator",
  ],
  [
    /\bPTYSHELL is not defined with the environment\b/g,
    () => "no shell is set. Choose one in Preferences > Terminal",
  ],
  [
    /\bCould not determine proxy type for: (.+)/g,
    (_, entry) => `the system names a proxy of a kind that Ostrel does not know (${entry})`,
  ],
  [
    /\b(?:Nobody handles|No handlers for request channel) "([^"]+)"(?: have been registered)?/g,
    (_, channel) => `this part of Ostrel does not run now (${channel})`,
  ],
  [
    /\bCannot deliver to ([^:]+): it is not open\b/g,
    (_, window) => `the window has been closed (${window})`,
  ],
  [
    /\b(?:Client not set in TunnelClient|Tunnel client \S+ missing|The tunnel is closed)\b/g,
    () => "the shared cluster is not connected",
  ],
  [
    /\b(?:Invalid token response|Tokens missing from response)\b/g,
    () => "Ostrel ID has given no valid sign-in. Sign in again",
  ],
  [
    /\b(?:No Ostrel ID access token available|accessToken is expired|Refresh token missing\.|no refresh token stored|authTokenStore not initialized)/g,
    () => "you are not signed in to Ostrel ID any more. Sign in again",
  ],
  [
    /\b(?:openIdClient is undefined|get openIdClient timeout \d+ms)/g,
    () => "Ostrel ID does not answer. Try again later",
  ],
];

/** What a user can do about a certificate that the application does not trust. */
export const adviceOnCertificates =
  '. If your company\'s proxy makes this certificate, have your system trust its authority and restart Ostrel, or turn on "Allow untrusted Certificate Authorities" in Preferences > Proxy';

/** Says in the words of users what an error says to developers. Whatever else the text holds stays. */
export const toPlainWords = (text: string): string =>
  translations.reduce(
    (translated, [texts, translate]) =>
      translated.replace(texts, (found, ...details) => {
        // `replace` passes the groups, then the offset of the match, then the whole text. Groups
        // are strings or undefined, so the first number is the offset, however many groups a
        // pattern has.
        const offset = details.find((detail) => typeof detail === "number");
        const plain = translate(found, ...details);

        // Only a sentence that opens the text gets a capital: "spawn kubelogin ENOENT" becomes
        // "There is no program…", while in "Not saved: ENOSPC: …" the match starts at 11 and stays
        // in lower case. The test for a plain word followed by a space keeps an address such as
        // "a.corp:443" as it is.
        return offset === 0 && /^[a-z]+ /.test(plain) ? upperFirst(plain) : plain;
      }),
    text,
  );
