/*
 * Runs the store against a list in memory and mocked requests, to check what is saved after
 * starts, changes and removals that succeed or fail. Each test makes its own store with
 * `createStore`, and the constructor at once begins to start the active records given to it. Tests
 * with such records therefore wait for that start before they check or change anything.
 */
import { computed, observable } from "mobx";
import { expect, it, vi } from "vitest";
import { result } from "#core/utilities/results/result.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { PortForwardRecord } from "./contracts.ts";
import { PortForwardStore } from "./page/store.ts";

/**
 * Has no status, so the store takes it for active.
 */
const web: PortForwardRecord = {
  kind: "service",
  namespace: "shop",
  name: "web",
  port: 80,
  forwardPort: 8080,
};
const api = { ...web, name: "api" };
const old = { ...web, name: "old", status: "Disabled" as const };

const createStore = (...saved: PortForwardRecord[]) => {
  // Shallow, so that the list holds the very objects put into it. The check with `toBe` below
  // relies on that.
  const list = observable.array(saved, { deep: false });
  const post = vi.fn(async (_path: string): Promise<unknown> => ({ port: 8080 }));
  const del = vi.fn(async (_path: string): Promise<unknown> => ({}));
  const waitUntilPortIsFree = vi.fn(async () => result.ok());
  const showError = vi.fn();
  const logger = { info: noop, warn: vi.fn() };
  const store = new PortForwardStore({
    persistedPortForwards: {
      reactive: { current: () => list },
      promise: async () => list,
      isInitialized: computed(() => true),
      remove: noop,
      letGo: noop,
      __persisted: true,
    },
    logger,
    showErrorPortForwardingNotification: showError,
    apiBase: { post, del },
    waitUntilPortIsFree: waitUntilPortIsFree as never,
    // The timer never fires, so the waiting ends only as the mock of `waitUntilPortIsFree` says.
    setControlledTimeout: () => noop,
    untilClusterIsReady: async () => {},
  });

  return { store, list, post, del, waitUntilPortIsFree, showError, logger };
};

it("starts what has been active, and tells once when not all of it could be", async () => {
  const { list, post, showError } = createStore(web, { ...api, status: "Active" }, old);
  post.mockImplementation(async (path) => {
    if (path.endsWith("api")) {
      throw new Error("No pod runs behind it.");
    }

    return { port: 8081 };
  });

  // The notification comes after all starts have settled, so the list is final once it has been
  // seen.
  await vi.waitFor(() => expect(showError).toHaveBeenCalledOnce());
  expect(post.mock.calls.map(([path]) => path)).toEqual([
    "/pods/port-forward/shop/service/web",
    "/pods/port-forward/shop/service/api",
  ]);
  // The port that was given, 8081, replaces the 8080 that was asked for.
  expect(list).toEqual([
    { ...web, status: "Active", forwardPort: 8081 },
    { ...api, status: "Disabled" },
    old,
  ]);
});

it("keeps one forward for each port of a service", async () => {
  const { store, list, post } = createStore();

  const added = await store.add({ ...web, forwardPort: 0 });
  expect(added).toEqual({ ...web, status: "Active" });
  // The second port, 9090, is ignored: the known record comes back, and no second request is sent.
  expect(await store.add({ ...web, forwardPort: 9090 })).toBe(added);
  expect(post).toHaveBeenCalledOnce();
  expect(list).toEqual([added]);
});

it("changes an active forward, also when it does not stop in time", async () => {
  const { store, list, post, del, waitUntilPortIsFree } = createStore({ ...web, status: "Active" });
  // The start from the constructor has to use the first reply, before the mocks change.
  await vi.waitFor(() => expect(post).toHaveBeenCalled());
  waitUntilPortIsFree.mockResolvedValue(result.error(new Error("still used")) as never);
  post.mockResolvedValue({ port: 9090 });

  await expect(store.stop(web)).rejects.toThrow("still used");
  // A stop that fails leaves the status alone, so the change below still takes the way of an
  // active forward.
  expect(list[0]?.status).toBe("Active");
  await store.modify({ ...web, protocol: "https" }, 9090);
  expect(list).toEqual([{ ...web, forwardPort: 9090, protocol: "https", status: "Active" }]);

  await store.remove(web);
  // One request each from the stop, from the change, which stops first, and from the removal.
  expect(del).toHaveBeenCalledTimes(3);
  expect(list).toEqual([]);
});

it("changes, stops and removes a forward that does not run, whoever has its port", async () => {
  const { store, list, del, waitUntilPortIsFree, logger } = createStore(old);
  del.mockRejectedValue(new Error("no cluster"));

  expect(await store.modify(old, 9090)).toMatchObject({ forwardPort: 9090, status: "Disabled" });
  await store.remove(old);
  expect(list).toEqual([]);
  expect(waitUntilPortIsFree).not.toHaveBeenCalled();
  // The one warning comes from `stop`. The removal adds none of its own for a disabled forward.
  expect(logger.warn).toHaveBeenCalledOnce();
  await expect(store.modify(old, 1)).rejects.toThrow("port-forward not found");
  await expect(store.start(old)).rejects.toThrow("cannot start non-existent port-forward");
});
