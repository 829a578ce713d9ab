/*
 * Checks which of several fitting routes gets an address and what its handler receives. A helper
 * adds the patterns in the given order and records each call together with its pattern.
 */
import { describe, expect, it, vi } from "vitest";
import { createRoutes } from "./routes.ts";

const createTestRoutes = (...patterns: readonly string[]) => {
  const calls: unknown[] = [];
  const logger = { debug: vi.fn(), info: vi.fn() };
  const routes = createRoutes(logger);

  for (const pattern of patterns) {
    routes.addInternalHandler(pattern, (address) => calls.push([pattern, address]));
  }

  return { routes, calls, logger };
};

describe("an address of our own", () => {
  // "/opener" goes to the root, as "/open" fits whole segments only, and its tail has no slash
  // because the root has taken it. For "a%20b" two patterns fit equally well, and the one added
  // first wins. "%E0" can't be decoded as a parameter, so the shorter route gets it as a raw tail.
  it.each([
    ["/open/extension", "/open/extension", {}, undefined],
    ["/open/extension/x", "/open/extension", {}, "/x"],
    ["/open/other", "/open", {}, "/other"],
    ["/opener", "/", {}, "opener"],
    ["", "/", {}, undefined],
    ["/share/pods/a%20b/logs", "/share/:kind/:name", { kind: "pods", name: "a b" }, "/logs"],
    ["/share/pods/%E0", "/share/:type", { type: "pods" }, "/%E0"],
  ])("with the path %j goes to the route %j", (path, pattern, pathname, tail) => {
    const { routes, calls } = createTestRoutes(
      "/",
      "/open",
      "/open/extension",
      "/share/:type",
      "/share/:kind/:name",
      "/share/:type/:id",
    );

    expect(routes.route(new URL(`ostrel://app${path}?tab=log%20s`))).toBe("matched");
    // An expected tail of undefined also fits an address without that key.
    expect(calls).toEqual([[pattern, { pathname, search: { tab: "log s" }, tail }]]);
  });

  it("goes nowhere without a route, which is logged", () => {
    const { routes, calls, logger } = createTestRoutes("/open", "/closed");
    routes.removeInternalHandler("/closed");

    expect(routes.route(new URL("ostrel://app/closed"))).toBe("missing");
    expect(calls).toEqual([]);
    expect(logger.info).toHaveBeenCalledWith("[PROTOCOL ROUTER]: No handler found", {
      url: "ostrel://app/closed",
    });
  });
});
