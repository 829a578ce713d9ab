const blanked = "[blanked]";

/** What the names of secrets end with: "AWS_SECRET_ACCESS_KEY", "id-token", "clientSecret". */
const secret =
  "(?:password|passwd|passphrase|secret|token|signature|(?:api|access|auth|private)[-_]?key)";

const header = "(?:authorization|cookie)";

/** After a name, which may have stood in quotes, that were perhaps escaped */
const sign = String.raw`[\\"'\x60]*\s{0,3}[:=]\s{0,3}`;

/** To the same quote, or as far as the line goes where the text was cut */
const quoted = String.raw`(?<quote>\\*["'\x60])(?:.*?(?<!\\)\k<quote>|.*)`;
const word = String.raw`(?!(?:undefined|null|true|false)\b)[^\s,;&"'\x60<>(){}[\]\\]+`;

// Each begins with something rare, so that long texts take no time.
const credentials: readonly (readonly [pattern: RegExp, replacement: string])[] = [
  // Logs may have cut a key short.
  [/-----BEGIN ([A-Z ]*PRIVATE KEY)-----(?:.{0,10000}?-----END \1-----|[\w+/=\\\s]*)/gs, blanked],
  // The same as kubeconfigs have it, in Base64
  [/LS0tLS1CRUdJTi[\w+/]+=*/g, blanked],
  // JSON web tokens, and those of GitHub, GitLab, Slack, Google, Amazon and AI services
  [/\beyJ[\w-]+\.[\w-]+\.[\w-]*/g, blanked],
  [/\b(?:gh[a-z]_|github_pat_|glpat-|xox[a-z]-|ya29\.|AIza|k8s-aws-v1\.|sk-)[\w.-]{10,}/g, blanked],
  [/\b(bearer\s+)[\w.~+/-]{8,}=*/gi, `$1${blanked}`],
  // Users in addresses, whose passwords may hold what should have been encoded
  [/(:\/\/)(?:[^\s/?#"'`]{0,200}|[^\s/:"'`]{0,200}:[^\s"'`]{0,200})@/g, `$1${blanked}@`],
  [/([?&](?:code|key|sig)=)[^\s&#"'`]+/g, `$1${blanked}`],
  // The text that the parser of JSON stumbled on
  [/"[^\n]{0,60}"(?:\.{3})?(?= is not valid JSON)/g, blanked],
  [new RegExp(`(${header}${sign})(?:${quoted}|[^"'\`\\n]+)`, "gi"), `$1${blanked}`],
  [new RegExp(`(${secret}${sign})(?:${quoted}|${word})`, "gi"), `$1${blanked}`],
  // Arguments of programs, also in lists
  [
    new RegExp(`(--[\\w-]{0,30}${secret}["']?,?\\s{1,3})(?:${quoted}|${word})`, "gi"),
    `$1${blanked}`,
  ],
];

/** Takes out of a text what plainly looks like a credential. A last resort: nothing should log them. */
export const blankCredentials = (text: string): string =>
  credentials.reduce(
    (current, [pattern, replacement]) => current.replace(pattern, replacement),
    text,
  );
