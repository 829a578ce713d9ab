import { appendFileSync } from "node:fs";
import { appendFile, mkdir, rename } from "node:fs/promises";
import { dirname, format, parse } from "node:path";
import { setImmediate } from "node:timers/promises";

type RotatingFile = {
  /** Returns at once. The line is written soon. */
  readonly write: (line: string) => void;
  /** Settles when every line so far is written. */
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
  let waiting: string[] = [];
  let writing: Promise<void> | undefined;
  let path: string | undefined;
  let size = 0;

  /** As many lines as still fit. One that is longer than a file gets a file for itself. */
  const pickLines = () => {
    let newSize = size;

    const end = waiting.findIndex((line) => {
      const isFirst = newSize === 0;
      newSize += Buffer.byteLength(line);

      return !isFirst && newSize > bytesOfFile;
    });

    return end === -1 ? waiting.slice() : waiting.slice(0, end);
  };

  const rotate = async (current: string) => {
    try {
      for (let number = files - 1; number > 0; number -= 1) {
        await renameIfThere(numbered(current, number - 1), numbered(current, number));
      }
    } catch (error) {
      // Windows renames no file that another program holds open. The full one then takes what comes.
      tellOfFailure(error);
    }

    size = 0;
  };

  const writeWaiting = async () => {
    try {
      // What is logged in one go is written in one go.
      await setImmediate();

      path ??= await getPath();
      // Users may remove old logs, and these with them.
      await mkdir(dirname(path), { recursive: true });

      while (waiting.length > 0) {
        const lines = pickLines();

        if (lines.length === 0) {
          await rotate(path);
        } else {
          const text = lines.join("");
          await appendFile(path, text);
          size += Buffer.byteLength(text);
          // Only now: should the process end meanwhile, lines are better written twice than not at all.
          waiting.splice(0, lines.length);
        }
      }
    } catch (error) {
      tellOfFailure(error);
      waiting = [];
    } finally {
      writing = undefined;
    }
  };

  // A process that ends at once, as after an error, still tells what it did last.
  process.once("exit", () => {
    if (path && waiting.length > 0) {
      try {
        appendFileSync(path, waiting.join(""));
      } catch (error) {
        // Thrown, it would keep others from what they do at the end.
        tellOfFailure(error);
      }
    }
  });

  return {
    write: (line) => {
      waiting.push(`${line}\n`);
      writing ??= writeWaiting();
    },

    written: async () => writing,
  };
};

const tellOfFailure = (error: unknown) => console.error("Could not write to a log file", error);

const numbered = (path: string, number: number) => {
  const { dir, name, ext } = parse(path);

  return number === 0 ? path : format({ dir, name: `${name}${number}`, ext });
};

const renameIfThere = (from: string, to: string) =>
  rename(from, to).catch((error: NodeJS.ErrnoException) => {
    if (error.code !== "ENOENT") {
      throw error;
    }
  });
