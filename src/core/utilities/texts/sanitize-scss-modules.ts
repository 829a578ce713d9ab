// Bundlers put the text itself in the place of this expression, so pages need no such global.
declare const process: { readonly env: { readonly NODE_ENV?: string } };

/**
 * The class names of a stylesheet module. In unit tests each name stands for itself, whatever the
 * build of the stylesheet makes of it.
 */
export const sanitizeScssModules = <Names extends Readonly<Record<string, string>>>(
  names: Names,
): Names =>
  process.env.NODE_ENV === "test"
    ? new Proxy(names, { get: (_names, name) => (typeof name === "string" ? name : undefined) })
    : names;
