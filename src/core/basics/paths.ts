/*
 * Works out paths as plain text, without touching the disk. A path is split into a root and names,
 * the names are walked to settle "." and "..", and the result is written back as text. Resolving,
 * relating and looking for children first make their paths absolute from the working folder. The
 * platform decides the separators, the form of a root and whether case counts.
 */
import type { OperatingSystem } from "#core/container/for-operating-systems.ts";

/** The parts of a path, as in "/home/anna/notes.txt": "/", "/home/anna", "notes.txt", ".txt" and "notes". */
export type ParsedPath = {
  readonly root: string;
  readonly dir: string;
  readonly base: string;
  readonly ext: string;
  readonly name: string;
};

/** "C:\Users\anna" has the root "C:\" and two names. A relative path has no root. */
type Parts = { readonly root: string; readonly names: readonly string[] };

/** A share on the network, a drive, or just the current drive. */
const windowsRoot = /^(?:[\\/]{2}[^\\/]+[\\/]+[^\\/]+|[a-z]:|)[\\/]*/i;

/**
 * The path functions of Node.js, for windows too. `workingFolder` is what relative paths begin at. The
 * paths that come out have no separator at their end, roots apart.
 */
export const createPaths = (platform: OperatingSystem, workingFolder: string) => {
  const isWindows = platform === "win32";
  const separator = isWindows ? "\\" : "/";
  const separators = isWindows ? /[\\/]+/ : /\/+/;
  const rootPattern = isWindows ? windowsRoot : /^\/*/;

  const namesOf = (path: string) => path.split(separators).filter(Boolean);

  // A root always ends with one separator: "C:" becomes "C:\", and "//server/share", the form with
  // two names, becomes "\\server\share\". That is why `write` can put names right behind it.
  const rootOf = (text: string) => {
    const names = namesOf(text);
    const isShare = names.length === 2;

    return (isShare ? "\\\\" : "") + names.join(separator) + separator;
  };

  const split = (path: string): Parts => {
    const [text = ""] = rootPattern.exec(path) ?? [];

    // An empty match must stay empty, since `rootOf` would make a separator of it and so give a
    // relative path a root.
    return { root: text && rootOf(text), names: namesOf(path.slice(text.length)) };
  };

  const write = ({ root, names }: Parts) => root + names.join(separator);

  /** Goes where "." and ".." lead. Nothing lies above a root. */
  const walk = ({ root, names }: Parts): Parts => {
    const walked: string[] = [];

    for (const name of names) {
      if (name !== "..") {
        walked.push(...(name === "." ? [] : [name]));
      } else if (walked.length > 0 && walked.at(-1) !== "..") {
        walked.pop();
      } else if (!root) {
        // "a/../.." ends up as "..", while "/.." drops its ".." and stays "/".
        walked.push(name);
      }
    }

    return { root, names: walked };
  };

  const isSame = (left: string | undefined, right: string | undefined) =>
    isWindows ? left?.toLowerCase() === right?.toLowerCase() : left === right;

  const follow = (from: Parts, path: string): Parts => {
    const { root, names } = split(path);

    // A path such as "\Windows" names no drive, so from "C:\Users" it keeps "C:\" and drops
    // "Users".
    return root
      ? { root: root === separator ? from.root : root, names }
      : { root: from.root, names: [...from.names, ...names] };
  };

  // Walking comes last, so that ".." can climb into the paths before: "/a/b" and "../c" give
  // "/a/c".
  const toAbsolute = (...paths: readonly string[]) =>
    walk(paths.reduce(follow, split(workingFolder)));

  const countShared = (left: Parts, right: Parts) => {
    const end = left.names.findIndex((name, index) => !isSame(name, right.names[index]));

    // -1 means that all names on the left have matched, so the right side is equal or lies deeper.
    return end === -1 ? left.names.length : end;
  };

  const parse = (path: string): ParsedPath => {
    const { root, names } = split(path);
    const base = names.at(-1) ?? "";
    const dot = base.lastIndexOf(".");
    // A dot at the start begins no extension: ".bashrc" is all name, while "x.tar.gz" has ".gz".
    const nameLength = dot > 0 && base !== ".." ? dot : base.length;

    return {
      root,
      dir: write({ root, names: names.slice(0, -1) }),
      base,
      ext: base.slice(nameLength),
      name: base.slice(0, nameLength),
    };
  };

  return {
    parse,
    dirname: (path: string) => parse(path).dir || ".",
    basename: (path: string) => parse(path).base,
    join: (...segments: readonly string[]) => {
      const [first = "", ...others] = segments.filter(Boolean);
      const { root, names } = split(first);

      return write(walk({ root, names: [...names, ...others.flatMap(namesOf)] })) || ".";
    },
    resolve: (...paths: readonly string[]) => write(toAbsolute(...paths)),
    relative: (from: string, to: string) => {
      const start = toAbsolute(from);
      const end = toAbsolute(to);

      if (!isSame(start.root, end.root)) {
        // No ".." leads from one drive to another, so the absolute path is given.
        return write(end);
      }

      // From "/a/b/c" to "/a/d" one name is shared, which gives two ".." and then "d".
      const shared = countShared(start, end);

      return [...start.names.slice(shared).map(() => ".."), ...end.names.slice(shared)].join(
        separator,
      );
    },
    isRoot: (path: string) => {
      const { root, names } = walk(split(path));

      // "" and "." have no names either, so the root must be checked too.
      return root !== "" && names.length === 0;
    },
    isLogicalChild: (parent: string, candidate: string) => {
      const outer = toAbsolute(parent);
      const inner = toAbsolute(candidate);

      return (
        isSame(outer.root, inner.root) &&
        inner.names.length > outer.names.length &&
        countShared(outer, inner) === outer.names.length
      );
    },
  };
};
