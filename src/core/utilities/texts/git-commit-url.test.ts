/*
 * Checks the link to a commit for the address forms of SSH and HTTPS, and for the path each host
 * uses.
 */
import { expect, it } from "vitest";
import { gitCommitUrl } from "./git-commit-url.ts";

const sha = "0123456789abcdef0123456789abcdef01234567";

// No link comes of "0123ab", which is one digit short of seven, of an image digest, or of a
// Bitbucket host that is not exactly "bitbucket.org".
it.each([
  ["git@github.com:org/repo.git", `main@sha1:${sha}`, `https://github.com/org/repo/commit/${sha}`],
  [
    "ssh://git@gitlab.example.com/org/repo",
    "main/0123abc",
    "https://gitlab.example.com/org/repo/-/commit/0123abc",
  ],
  [
    "https://bitbucket.org/org/repo.git/",
    "0123abc",
    "https://bitbucket.org/org/repo.git/commits/0123abc",
  ],
  ["https://github.com/org/repo", "main/0123ab", undefined],
  ["https://github.com/org/repo", `latest@sha256:${sha}`, undefined],
  ["https://www.bitbucket.org/org/repo", "0123abc", undefined],
  ["no address", "0123abc", undefined],
])("finds the page of a commit in %s at %s", (repository, revision, url) => {
  expect(gitCommitUrl(repository, revision)).toBe(url);
});
