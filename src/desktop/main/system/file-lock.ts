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
  const database = new DatabaseSync(path);

  try {
    database.exec("PRAGMA journal_mode = MEMORY; BEGIN EXCLUSIVE");
  } catch (error) {
    database.close();

    if (isBusy(error)) {
      return undefined;
    }

    throw error;
  }

  held.add(database);

  return () => {
    held.delete(database);
    database.close();
  };
};
