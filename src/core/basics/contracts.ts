import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { ParsedPath } from "./paths.ts";

// Paths are those of the operating system, in windows too: on Windows they are joined with "\".

/** `joinPaths(homeFolder, ".kube", "config")` */
export const joinPathsInjectionToken =
  getServiceInjectionToken<(...segments: readonly string[]) => string>("join-paths");

/** The folder that a path lies in: "." for a lone name. */
export const getDirnameOfPathInjectionToken =
  getServiceInjectionToken<(path: string) => string>("get-dirname-of-path");

export const getBasenameOfPathInjectionToken =
  getServiceInjectionToken<(path: string) => string>("get-basename-of-path");

/** The absolute path that is reached when each path is taken from where the one before leads. */
export const resolvePathInjectionToken =
  getServiceInjectionToken<(...paths: readonly string[]) => string>("resolve-path");

/** `getAbsolutePath(resourcesFolder, "./cli/")` */
export const getAbsolutePathInjectionToken =
  getServiceInjectionToken<(base: string, relativePath: string) => string>("get-absolute-path");

export const getRelativePathInjectionToken =
  getServiceInjectionToken<(from: string, to: string) => string>("get-relative-path");

export type { ParsedPath };

export const parsePathInjectionToken =
  getServiceInjectionToken<(path: string) => ParsedPath>("parse-path");

export const isRootPathInjectionToken =
  getServiceInjectionToken<(path: string) => boolean>("is-root-path");

/** Whether a path lies inside a folder, as far as the paths tell. No folder lies inside itself. */
export const isLogicalChildPathInjectionToken =
  getServiceInjectionToken<(parent: string, candidate: string) => boolean>("is-logical-child-path");

export const homeDirectoryInjectionToken = getServiceInjectionToken<string>("home-directory");

/** A new id at every call, of lower-case letters, digits and "-". */
export const getRandomIdInjectionToken = getServiceInjectionToken<() => string>("get-random-id");

export const getRandomBytesInjectionToken =
  getServiceInjectionToken<(count: number) => Uint8Array>("get-random-bytes");

/** The id that always belongs to the same parts: `getPredictableId(sourceId, clusterId)` */
export const getPredictableIdInjectionToken =
  getServiceInjectionToken<(...parts: readonly string[]) => string>("get-predictable-id");

/**
 * A decorator for work that nobody waits for. The work id names it when it fails, which is logged:
 *
 *     const uninstall = withOrphanPromiseFor("extension-uninstallation")(async (id: string) => …);
 *     uninstall("some-extension");
 */
export const withOrphanPromiseForInjectionToken =
  getServiceInjectionToken<
    (
      workId: string,
    ) => <Arguments extends readonly unknown[]>(
      work: (...args: Arguments) => unknown,
    ) => (...args: Arguments) => void
  >("with-orphan-promise-for");
