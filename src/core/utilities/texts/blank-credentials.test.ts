import { expect, it } from "vitest";
import { blankCredentials } from "./blank-credentials.ts";

it.each([
  ["https://anna:s3cret@proxy:3128/a", "https://[blanked]@proxy:3128/a"],
  ["https://s3cret@github.com/a", "https://[blanked]@github.com/a"],
  ["Invalid URL: http://anna:s3/cr#et@proxy", "Invalid URL: http://[blanked]@proxy"],
  ["/callback?code=s3cret&access_token=s3cret", "/callback?code=[blanked]&access_token=[blanked]"],
  ["{ authorization: 'Basic s3cret', a: 1 }", "{ authorization: [blanked], a: 1 }"],
  ["Set-Cookie: a=s3cret; b=s3cret", "Set-Cookie: [blanked]"],
  ["{ apiKey: 's3cret', b: 1 }", "{ apiKey: [blanked], b: 1 }"],
  [`{"password":"s3 \\"cr\\" et","b":1}`, '{"password":[blanked],"b":1}'],
  [`'{\\"token\\":\\"s3 cret\\",\\"b\\":1}'`, `'{\\"token\\":[blanked],\\"b\\":1}'`],
  ["    client-secret: s3cret\n    b: 1", "    client-secret: [blanked]\n    b: 1"],
  ["AWS_SECRET_ACCESS_KEY=s3cret kubectl", "AWS_SECRET_ACCESS_KEY=[blanked] kubectl"],
  ["kubectl --token s3cret get", "kubectl --token [blanked] get"],
  ["[ '--admin-password', 's3cret' ]", "[ '--admin-password', [blanked] ]"],
  ["used sk-s3cret-s3cret", "used [blanked]"],
  [
    `Unexpected token 's', "s3cret" is not valid JSON`,
    "Unexpected token 's', [blanked] is not valid JSON",
  ],
])("blanks the secret in %s", (text, expected) => {
  expect(blankCredentials(text)).toBe(expected);
});

it.each([
  'Running runnables for "on-closing-of-application-injection-token" took 5 ms',
  "at Module.load (file:///app/node_modules/@scope/name/index.js:1:2)",
  "at https://127.0.0.1:41234/build/ostrel.js:1:2",
  "{ password: undefined, secretName: 'tls', tokens: 5, monkey: 'a' }",
])("leaves %s as it is", (text) => {
  expect(blankCredentials(text)).toBe(text);
});
