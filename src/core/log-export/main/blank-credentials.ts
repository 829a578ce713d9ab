const blanked = "[blanked]";

// Each begins with something rare, so that long texts take no time.
const credentials: readonly (readonly [pattern: RegExp, replacement: string])[] = [
  // Logs may have cut a key short.
  [/-----BEGIN ([A-Z ]*PRIVATE KEY)-----(?:.{0,10000}?-----END \1-----|[\w+/=\\\s]*)/gs, blanked],
  // The same as kubeconfigs have it, in Base64
  [/LS0tLS1CRUdJTi[\w+/]+=*/g, blanked],
  // JSON web tokens
  [/\beyJ[\w-]+\.[\w-]+\.[\w-]*/g, blanked],
  [/\b(bearer\s+)[\w.~+/-]{8,}=*/gi, `$1${blanked}`],
  // Passwords in addresses
  [/(:\/\/[^\s:@/]*:)[^\s@/]+@/g, `$1${blanked}@`],
];

/** Takes out of a text what plainly looks like a credential. A last resort: nothing should log them. */
export const blankCredentials = (text: string): string =>
  credentials.reduce(
    (current, [pattern, replacement]) => current.replace(pattern, replacement),
    text,
  );
