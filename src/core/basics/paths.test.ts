/*
 * Holds `createPaths` against the path functions of Node.js, which has those of both platforms
 * whatever system the tests run on. Tables of sample paths drive the comparison, alone and in
 * pairs. The checks for children and roots have their expected results written out instead.
 */
import { posix, win32 } from "node:path";
import { describe, expect, it } from "vitest";
import { createPaths } from "./paths.ts";

const systems = [
  {
    platform: "linux",
    native: posix,
    workingFolder: "/home/anna",
    somePaths: [
      ..."/ /etc /etc/hosts /home/anna/notes.txt /home/anna/../bert/./x.tar.gz /../.. notes".split(
        " ",
      ),
      ..."./notes ../notes.txt .. . .bashrc a/b/../../.. a\\b C:\\x a.".split(" "),
      "",
    ],
  },
  {
    platform: "win32",
    native: win32,
    workingFolder: "C:\\Users\\Anna",
    somePaths: [
      ..."C:\\ c:\\users\\anna\\notes.txt C:\\Users\\Bert\\x.tar.gz D:\\data \\Windows notes".split(
        " ",
      ),
      ..."..\\notes.txt .. .kube\\config \\\\server\\share\\folder\\file".split(" "),
      "",
    ],
  },
] as const;

describe.each(systems)("on $platform", ({ platform, native, workingFolder, somePaths }) => {
  const paths = createPaths(platform, workingFolder);
  // Pairs each path with each, itself included, so equal paths and the empty one are tried on both
  // sides.
  const pairs = somePaths.flatMap((left) => somePaths.map((right) => [left, right] as const));

  it("takes paths apart as Node.js does", () => {
    for (const path of somePaths) {
      expect(paths.parse(path)).toEqual(native.parse(path));
      expect(paths.dirname(path)).toBe(native.dirname(path));
      expect(paths.basename(path)).toBe(native.basename(path));
    }
  });

  it("joins paths as Node.js does", () => {
    // An absolute right side is left out because Node.js can keep a separator at the end: it joins
    // "notes" and "/" to "notes/", where `paths.join` gives "notes".
    for (const [left, right] of pairs.filter((pair) => !native.isAbsolute(pair[1]))) {
      expect(paths.join(left, right)).toBe(native.join(left, right));
    }
  });

  it("follows paths as Node.js does", () => {
    // `native.relative` would begin relative paths at the folder of the test process, so both
    // sides are made absolute from `workingFolder` first.
    const toAbsolute = (path: string) => native.resolve(workingFolder, path);

    for (const [left, right] of pairs) {
      expect(paths.resolve(left, right)).toBe(native.resolve(workingFolder, left, right));
      expect(paths.relative(left, right)).toBe(
        native.relative(toAbsolute(left), toAbsolute(right)),
      );
    }
  });
});

// Names are compared whole, after ".." is followed: "/a/bc" shares only "a" with "/a/b", and
// "/a/b/../c" becomes "/a/c".
it.each([
  ["linux", "/a/b", "/a/b/c", true],
  ["linux", "/a/b", "/a/b", false],
  ["linux", "/a/b", "/a/bc", false],
  ["linux", "/a/b", "/a/b/../c", false],
  ["linux", "/a", "/A/b", false],
  ["linux", "/", "/a", true],
  ["win32", "C:\\Data", "c:/data/x", true],
  ["win32", "C:\\data", "D:\\data\\x", false],
] as const)("tells on %s whether %s holds %s", (platform, parent, candidate, expected) => {
  expect(createPaths(platform, "/").isLogicalChild(parent, candidate)).toBe(expected);
});

it.each([
  ["linux", "/", true],
  ["linux", "/a/..", true],
  ["linux", "/a", false],
  ["linux", "", false],
  ["win32", "C:\\", true],
  ["win32", "C:", true],
  ["win32", "\\\\server\\share", true],
  ["win32", "C:\\Users", false],
] as const)("tells on %s whether %s is a root", (platform, path, expected) => {
  expect(createPaths(platform, "/").isRoot(path)).toBe(expected);
});
