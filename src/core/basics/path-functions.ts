/*
 * Binds the path functions to the container. One injectable builds the whole set from the platform
 * and working folder in the platform facts; the others pick a single function from it and offer it
 * under a token of its own. The home directory comes straight from the facts.
 */
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import type { InjectionToken2 } from "#core/container/injection-token.ts";
import { getFactInjectable, platformFactsInjectionToken } from "#core/platform/contracts.ts";
import {
  getAbsolutePathInjectionToken,
  getBasenameOfPathInjectionToken,
  getDirnameOfPathInjectionToken,
  getRelativePathInjectionToken,
  homeDirectoryInjectionToken,
  isLogicalChildPathInjectionToken,
  isRootPathInjectionToken,
  joinPathsInjectionToken,
  parsePathInjectionToken,
  resolvePathInjectionToken,
} from "./contracts.ts";
import { createPaths } from "./paths.ts";

const pathsInjectable = make("paths", (di) => {
  const { platform, workingFolder } = di.inject(platformFactsInjectionToken);

  return createPaths(platform, workingFolder);
});

type Paths = ReturnType<typeof createPaths>;

const getPathInjectable = <PathFunction>(
  injectionToken: InjectionToken2<() => PathFunction>,
  pick: (paths: Paths) => PathFunction,
) =>
  getInjectable({
    id: injectionToken.id,
    injectionToken,
    // `pick` may take a function off its object, since those of `createPaths` are closures that
    // don't use `this`.
    instantiate: (di) => pick(di.inject(pathsInjectable)),
  });

/**
 * `pathsInjectable` is not exported by itself, so it must stay in this list to be registered with
 * the rest. Resolving a path and getting an absolute one are the same function, under two tokens.
 */
export const pathInjectables = getInjectableBunch([
  pathsInjectable,
  getPathInjectable(joinPathsInjectionToken, (paths) => paths.join),
  getPathInjectable(getDirnameOfPathInjectionToken, (paths) => paths.dirname),
  getPathInjectable(getBasenameOfPathInjectionToken, (paths) => paths.basename),
  getPathInjectable(resolvePathInjectionToken, (paths) => paths.resolve),
  getPathInjectable(getAbsolutePathInjectionToken, (paths) => paths.resolve),
  getPathInjectable(getRelativePathInjectionToken, (paths) => paths.relative),
  getPathInjectable(parsePathInjectionToken, (paths) => paths.parse),
  getPathInjectable(isRootPathInjectionToken, (paths) => paths.isRoot),
  getPathInjectable(isLogicalChildPathInjectionToken, (paths) => paths.isLogicalChild),
]);

export const homeDirectoryInjectable = getFactInjectable(
  "home-directory",
  (facts) => facts.homeFolder,
  homeDirectoryInjectionToken,
);
