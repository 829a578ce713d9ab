import { appendFileSync } from "node:fs";
import { appendFile, mkdir, rename } from "node:fs/promises";
import { dirname, format, parse } from "node:path";
import { setImmediate } from "node:timers/promises";

export type RotatingFile = {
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
  const takeLines = () => {
    let end = 0;

    for (const line of waiting) {
      const length = Buffer.byteLength(line);

      if (size > 0 && size + length > bytesOfFile) {
        break;
      }

      size += length;
      end += 1;
    }

    return waiting.splice(0, end).join("");
  };

  const rotate = async (current: string) => {
    for (let number = files - 1; number > 0; number -= 1) {
      await renameIfThere(numbered(current, number - 1), numbered(current, number));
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
        const lines = takeLines();

        await (lines === "" ? rotate(path) : appendFile(path, lines));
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
