import { appendFileSync, mkdirSync, renameSync } from "node:fs";
import { dirname, format, parse } from "node:path";

type RotatingFile = {
  readonly write: (line: string) => void;
  /** Settles when every line so far is written: the first ones wait until the path is known. */
  readonly written: () => Promise<void>;
};

/**
 * A new file that gives way to the next once it is full. The one that is being written keeps the name;
 * older ones have a number in theirs, "main1.log" the youngest. The oldest are thrown away.
 */
export const createRotatingFile = (
  getPath: () => Promise<string>,
  { bytesOfFile, files }: { readonly bytesOfFile: number; readonly files: number },
): RotatingFile => {
  const waiting: string[] = [];
  let path: string | undefined;
  let size = 0;

  const rotate = (current: string) => {
    try {
      for (let number = files - 1; number > 0; number -= 1) {
        renameIfThere(numbered(current, number - 1), numbered(current, number));
      }
    } catch (error) {
      // Windows renames no file that another program holds open. The full one then takes what comes.
      tellOfFailure(error);
    }

    size = 0;
  };

  // At once, so that a process that ends, as after an error, still has told what it did last.
  const write = (current: string, line: string) => {
    const bytes = Buffer.byteLength(line);

    if (size > 0 && size + bytes > bytesOfFile) {
      rotate(current);
    }

    try {
      // Users may remove old logs, and these with them.
      mkdirSync(dirname(current), { recursive: true });
      appendFileSync(current, line);
      size += bytes;
    } catch (error) {
      tellOfFailure(error);
    }
  };

  const begin = getPath().then((found) => {
    path = found;

    for (const line of waiting.splice(0)) {
      write(found, line);
    }
  }, tellOfFailure);

  return {
    write: (line) => {
      if (path) {
        write(path, `${line}\n`);
      } else {
        waiting.push(`${line}\n`);
      }
    },
    written: () => begin,
  };
};

const tellOfFailure = (error: unknown) => console.error("Could not write to a log file", error);

const numbered = (path: string, number: number) => {
  const { dir, name, ext } = parse(path);

  return number === 0 ? path : format({ dir, name: `${name}${number}`, ext });
};

const renameIfThere = (from: string, to: string) => {
  try {
    renameSync(from, to);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== "ENOENT") {
      throw error;
    }
  }
};
