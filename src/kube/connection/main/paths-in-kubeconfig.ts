import { resolve, sep } from "node:path";
import { isPlainObject, mapValues } from "es-toolkit";
import { isString } from "#core/utilities/values/guards.ts";

const fieldsWithPaths = [
  "certificate-authority",
  "client-certificate",
  "client-key",
  "tokenFile",
] as const;

type Fields = Readonly<Record<string, unknown>>;

/** The files that a cluster or user of a kubeconfig names. Relative paths begin at the folder of the kubeconfig. */
export const findNamedFiles = (fields: Fields, folder: string): readonly string[] =>
  fieldsWithPaths
    .map((name) => fields[name])
    .filter((path) => isString(path) && path !== "")
    .map((path) => resolve(folder, path as string));

/** The same cluster or user for a kubeconfig elsewhere, where relative paths lead nowhere. */
export const makePathsAbsolute = (fields: Fields, folder: string): Fields => {
  const { exec } = fields;

  return {
    ...mapValues(fields, (value, name) =>
      (fieldsWithPaths as readonly string[]).includes(String(name)) && isString(value) && value
        ? resolve(folder, value)
        : value,
    ),
    // The system finds a command without a folder by itself.
    ...(isPlainObject(exec) &&
      isString(exec.command) &&
      exec.command.includes(sep) && {
        exec: { ...exec, command: resolve(folder, exec.command) },
      }),
  };
};
