import { curry, get, has } from "es-toolkit/compat";

/** Leads to a property within properties: `"spec.containers[0]"` or `["spec", "containers", 0]`. */
export type PropertyPath = string | readonly (string | number)[];

/** The value at the path, if any: `getFrom(pod, path)` or `getFrom(pod)(path)`. */
export const getFrom = curry((subject: unknown, path: PropertyPath): unknown => get(subject, path));

/** As `getFrom`, for a property that has to be there. */
export const getSafeFrom = curry((subject: object, path: PropertyPath): unknown => {
  if (!has(subject, path)) {
    const name = typeof path === "string" ? path : path.join(".");

    throw new Error(
      `Tried to get unknown property "${name}" from an object. Available properties are:\n\n${Object.keys(subject).join("\n")}`,
    );
  }

  return get(subject, path);
});
