import { cloneDeep } from "es-toolkit";
import { get, has, set, unset } from "es-toolkit/compat";
import type { ConfigurationFileModel, StoredState } from "./contracts.ts";

/**
 * Holds the content of a configuration file. Each new content is given to `write` first, and only counts
 * if that doesn't throw. Nothing given or taken is shared.
 */
export const createFileModel = ({
  path,
  content: firstContent,
  accessPropertiesByDotNotation = true,
  write,
}: {
  readonly path: string;
  readonly content: StoredState;
  readonly accessPropertiesByDotNotation?: boolean | undefined;
  readonly write: (content: StoredState) => void;
}): ConfigurationFileModel => {
  let content = firstContent;

  const toPath = (key: string) => (accessPropertiesByDotNotation ? key.split(".") : [key]);

  const replace = (next: StoredState) => {
    write(next);
    content = next;
  };

  const change = (edit: (content: object) => unknown) => {
    const next = cloneDeep(content);
    edit(next);
    replace(next);
  };

  return {
    path,
    get store() {
      return cloneDeep(content);
    },
    get: (key) => cloneDeep(get(content, toPath(key))),
    set: (key, value) => change((next) => set(next, toPath(key), cloneDeep(value))),
    delete: (key) => change((next) => unset(next, toPath(key))),
    has: (key) => has(content, key.split(".")),
    clear: () => replace({}),
  };
};
