/*
 * Holds a table of routes and finds the one that fits an address best. Each pattern becomes a
 * matcher when it is added. Routing runs the path through all matchers, calls the handler of the
 * best fit and returns whether there was one. The router token gives out the same routes, but its
 * type offers just adding and removing.
 */
import { match } from "path-to-regexp";
import { getInjectable } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { type Logger, loggerInjectionToken } from "#core/logging/contracts.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import {
  type OstrelProtocolRouter,
  ostrelProtocolRouterInjectionToken,
  type RouteAttempt,
  type RouteHandler,
} from "./contracts.ts";

type Match = {
  /** The beginning of the path that the pattern fits. */
  readonly path: string;
  readonly params: Readonly<Record<string, string | undefined>>;
};

type Routes = OstrelProtocolRouter & {
  /** Calls the handler of the route that fits best, if there is one. */
  readonly route: (address: URL) => RouteAttempt;
};

/** The pattern of the root fits whatever no other does. */
const matchAnything = (): Match => ({ path: "/", params: {} });

/**
 * With end set to false a pattern may fit the beginning of a path, up to the end of a segment:
 * "/open" fits "/open/other" but not "/opener".
 */
const getMatcher = (pattern: string) => {
  if (pattern === "/") {
    return matchAnything;
  }

  // Throws for a path with a broken escape such as %E0, which then matches nothing.
  const tryToMatch = withTryForResult(match<Record<string, string>>(pattern, { end: false }));

  // The matcher gives false where a pattern does not fit, which becomes undefined here, just like
  // a failure.
  return (path: string): Match | undefined =>
    unwrapResultOrUndefined(tryToMatch(path)) || undefined;
};

/**
 * Counts the segments that are not empty: "/share/pods" gives 2 and "/" gives 0, so the root comes
 * last.
 */
const depthOf = (path: string) => path.split("/").filter(Boolean).length;

export const createRoutes = (logger: Pick<Logger, "debug" | "info">): Routes => {
  const routes = new Map<
    string,
    { readonly matchPath: (path: string) => Match | undefined; readonly handler: RouteHandler }
  >();

  const findRoute = (path: string) => {
    const matching = [...routes.values()].flatMap(({ matchPath, handler }) => {
      const matched = matchPath(path);

      return matched ? [{ ...matched, handler }] : [];
    });

    // A route that fits the whole path wins, then the one with the most segments. The sort is
    // stable, so among equals the one added first wins. Without any match the first element is
    // undefined.
    return (
      matching.find((route) => route.path === path) ??
      matching.toSorted((left, right) => depthOf(right.path) - depthOf(left.path))[0]
    );
  };

  const router: Routes = {
    addInternalHandler: (pattern, handler) => {
      // Compiled before the table changes, so a pattern that can't be parsed throws here and
      // leaves an earlier handler in place.
      const matchPath = getMatcher(pattern);
      logger.debug(`[PROTOCOL ROUTER]: internal registering ${pattern}`);
      routes.set(pattern, { matchPath, handler });

      return router;
    },

    removeInternalHandler: (pattern) => {
      routes.delete(pattern);
    },

    route: (address) => {
      const path = address.pathname || "/";
      const route = findRoute(path);

      if (!route) {
        logger.info("[PROTOCOL ROUTER]: No handler found", { url: address.href });

        return "missing";
      }

      // The matched path is not decoded, so its length fits the raw path: "/share/pods/a%20b/logs"
      // without its first 17 characters leaves "/logs".
      const tail = path.slice(route.path.length);
      // An error of the handler goes through to the caller. Of a repeated search parameter the
      // last value stays, and an empty tail is left out.
      route.handler({
        pathname: route.params,
        search: Object.fromEntries(address.searchParams),
        ...(tail && { tail }),
      });

      return "matched";
    },
  };

  return router;
};

export const ostrelProtocolRoutesInjectable = getInjectable({
  id: "ostrel-protocol-routes",
  tags: [applicationWindowOnly],
  instantiate: (di) => createRoutes(di.inject(loggerInjectionToken)),
});

export const ostrelProtocolRouterInjectable = getInjectable({
  id: "ostrel-protocol-router",
  tags: [applicationWindowOnly],
  injectionToken: ostrelProtocolRouterInjectionToken,
  instantiate: (di) => di.inject(ostrelProtocolRoutesInjectable),
});
