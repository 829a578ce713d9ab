/** The parts of a path, as in "/home/anna/notes.txt": "/", "/home/anna", "notes.txt", ".txt" and "notes". */
export type ParsedPath = {
  readonly root: string;
  readonly dir: string;
  readonly base: string;
  readonly ext: string;
  readonly name: string;
};
