import { DatabaseSync } from "node:sqlite";

/** A database that is garbage-collected lets go of its lock. */
const held = new Set<DatabaseSync>();

const isBusy = (error: unknown) => (error as { errcode?: number }).errcode === 5;

/**
 * Locks a file and answers how to release it, or undefined when it is locked already. SQLite is the
 * one thing in Node.js that takes the operating system's own locks, which end with their process,
 * however that ends.
 */
export const tryLock = (path: string): (() => void) | undefined => {
  const database = new DatabaseSync(path, { open: false });

  try {
    database.open();
    database.exec("PRAGMA journal_mode = MEMORY; BEGIN EXCLUSIVE");
  } catch (error) {
    database[Symbol.dispose]();

    if (isBusy(error)) {
      return undefined;
    }

    // SQLite names no file, and it may be that of another user.
    throw new Error(`Could not lock "${path}": ${(error as Error).message}`, { cause: error });
  }

  held.add(database);

  return () => {
    held.delete(database);
    database.close();
  };
};
