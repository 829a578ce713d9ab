/*
 * Pins which repository addresses `toCloneAddress` hands on for git and which it refuses.
 */
import { expect, it } from "vitest";
import { toCloneAddress } from "./contracts.ts";

// The prefix `git+` is cut off and the rest stays as written.
it.each([
  ["git+https://github.com/anna/notes.git", "https://github.com/anna/notes.git"],
  ["git+ssh://git@github.com/anna/notes.git", "ssh://git@github.com/anna/notes.git"],
  ["git://makers.test/notes", "git://makers.test/notes"],
  ["git@github.com:anna/notes.git", "git@github.com:anna/notes.git"],
])("clones from %s", (repository, address) => {
  expect(toCloneAddress(repository)).toMatchObject({ isOk: true, value: address });
});

// `anna@ext::sh` looks like the short form `user@host:path`, but a second colon right after the
// first rules it out.
it.each([
  "--upload-pack=touch /tmp/sprung",
  "ext::sh -c touch% /tmp/sprung",
  "git+ext::sh -c touch% /tmp/sprung",
  "anna@ext::sh",
  "ssh://-oProxyCommand=touch/notes",
  "-oProxyCommand=touch@makers.test:notes",
  "anna@makers.test:-notes",
  "file:///home/anna/secrets",
  "/home/anna/secrets",
  "C:\\secrets",
  "",
])("refuses %s", (repository) => {
  expect(toCloneAddress(repository).isOk).toBe(false);
});
