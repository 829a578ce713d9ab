import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { ParsedPath } from "./paths.ts";

// Paths are those of the operating system, in windows too: on Windows they are joined with "\".

/** `joinPaths(homeFolder, ".kube", "config")` */
export const joinPathsInjectionToken = getInjectionToken2<
  () => (...segments: readonly string[]) => string
>({ id: "join-paths", cardinality: "one" })();

/** The folder that a path lies in: "." for a lone name. */
export const getDirnameOfPathInjectionToken = getInjectionToken2<() => (path: string) => string>({
  id: "get-dirname-of-path",
  cardinality: "one",
})();

export const getBasenameOfPathInjectionToken = getInjectionToken2<() => (path: string) => string>({
  id: "get-basename-of-path",
  cardinality: "one",
})();

/** The absolute path that is reached when each path is taken from where the one before leads. */
export const resolvePathInjectionToken = getInjectionToken2<
  () => (...paths: readonly string[]) => string
>({ id: "resolve-path", cardinality: "one" })();

/** `getAbsolutePath(resourcesFolder, "./cli/")` */
export const getAbsolutePathInjectionToken = getInjectionToken2<
  () => (base: string, relativePath: string) => string
>({ id: "get-absolute-path", cardinality: "one" })();

export const getRelativePathInjectionToken = getInjectionToken2<
  () => (from: string, to: string) => string
>({ id: "get-relative-path", cardinality: "one" })();

export type { ParsedPath };

export const parsePathInjectionToken = getInjectionToken2<() => (path: string) => ParsedPath>({
  id: "parse-path",
  cardinality: "one",
})();

export const isRootPathInjectionToken = getInjectionToken2<() => (path: string) => boolean>({
  id: "is-root-path",
  cardinality: "one",
})();

/** Whether a path lies inside a folder, as far as the paths tell. No folder lies inside itself. */
export const isLogicalChildPathInjectionToken = getInjectionToken2<
  () => (parent: string, candidate: string) => boolean
>({ id: "is-logical-child-path", cardinality: "one" })();

export const homeDirectoryInjectionToken = getInjectionToken2<() => string>({
  id: "home-directory",
  cardinality: "one",
})();

/** A new id at every call, of lower-case letters, digits and "-". */
export const getRandomIdInjectionToken = getInjectionToken2<() => () => string>({
  id: "get-random-id",
  cardinality: "one",
})();

export const getRandomBytesInjectionToken = getInjectionToken2<() => (count: number) => Uint8Array>(
  { id: "get-random-bytes", cardinality: "one" },
)();

/** The id that always belongs to the same parts: `getPredictableId(sourceId, clusterId)` */
export const getPredictableIdInjectionToken = getInjectionToken2<
  () => (...parts: readonly string[]) => string
>({ id: "get-predictable-id", cardinality: "one" })();

/**
 * For work that nobody waits for. The work id names it when it fails, which is logged:
 *
 *     const uninstall = withOrphanPromiseFor("extension-uninstallation")(async (id: string) => …);
 *     uninstall("some-extension");
 */
export const withOrphanPromiseForInjectionToken = getInjectionToken2<
  () => (
    workId: string,
  ) => <Arguments extends readonly unknown[]>(
    work: (...args: Arguments) => unknown,
  ) => (...args: Arguments) => void
>({ id: "with-orphan-promise-for", cardinality: "one" })();
