/*
 * Tests the logger feature in a container of its own, with transports that keep their entries in
 * memory. One helper registers the given transports beside the feature, the other gives a
 * transport together with the array that it fills. The tests then log through the injected
 * functions and compare what arrived.
 */
import { expect, it, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import {
  type LogEntry,
  type LogLevel,
  type LogTransport,
  logErrorInjectionToken,
  loggerInjectionToken,
  loggerTransportInjectionToken,
  prefixedLoggerInjectable,
  withErrorLoggingForInjectionToken,
  withErrorLoggingUnlessInjectionToken,
} from "./contracts.ts";
import { loggerFeature } from "./feature.ts";

const createLogging = (...transports: readonly MaybePromise<LogTransport>[]) => {
  const di = createContainer("test");
  registerFeature(di, loggerFeature);
  di.register(
    ...transports.map((transport, index) =>
      getInjectable2({
        id: `transport-${index}`,
        injectionToken: loggerTransportInjectionToken,
        // The outer function is for the container. The inner one gives the transport, or the
        // promise of one, whenever the logger asks.
        instantiate: () => () => transport,
      }),
    ),
  );

  return di;
};

/**
 * The default is the finest level, so nothing is filtered out unless a test asks for it.
 */
const createMemory = (level: LogLevel = "silly") => {
  const entries: LogEntry[] = [];
  const log = (entry: LogEntry) => void entries.push(entry);

  return { entries, transport: { level, log } };
};

it("gives each transport the entries of its level and above, also one that takes its time", async () => {
  // Hides the global console within this test.
  const console = createMemory("warn");
  const file = createMemory("debug");
  const fileIsReady = Promise.withResolvers<LogTransport>();
  const logger = createLogging(console.transport, fileIsReady.promise).inject(loggerInjectionToken);

  logger.silly("a");
  logger.debug("b");
  logger.warn("c", { clusterId: "d" });
  // By now "a", "b" and "c" wait for this promise. Once the transport is there, "a" is dropped, as
  // "silly" is finer than "debug".
  fileIsReady.resolve(file.transport);
  await fileIsReady.promise;
  logger.error("e");
  // The logger goes through `then` even when the promise has settled, so "e" is written a
  // microtask after the call.
  await Promise.resolve();

  expect(console.entries).toMatchObject([
    { level: "warn", message: "c", data: [{ clusterId: "d" }] },
    { level: "error", message: "e" },
  ]);
  expect(file.entries.map(({ message }) => message)).toEqual(["b", "c", "e"]);
});

it("spares whoever logs the failure of a transport", () => {
  // Keeps the expected error out of the test's output and records it for the check below.
  const tell = vi.spyOn(console, "error").mockReturnValue();
  const disk = new Error("disk full");
  const failing: LogTransport = {
    level: "info",
    log: () => {
      throw disk;
    },
  };
  const { entries, transport } = createMemory();

  createLogging(failing, transport).inject(logErrorInjectionToken)("a");

  // The failing transport is registered first, and the entry still gets to the second one.
  expect(entries).toHaveLength(1);
  expect(tell).toHaveBeenCalledWith(disk);
});

it("names the area of a prefixed logger", () => {
  const { entries, transport } = createMemory();

  createLogging(transport).inject(prefixedLoggerInjectable, "NODE-SHELL").info("Started", 1);

  expect(entries).toMatchObject([{ message: "[NODE-SHELL]: Started", data: [1] }]);
});

it("logs the failures of functions and passes them on", async () => {
  const { entries, transport } = createMemory();
  const di = createLogging(transport);
  const failure = new TypeError("no answer");
  const ask = async (_name: string) => {
    throw failure;
  };
  const withErrorLoggingFor = di.inject(withErrorLoggingForInjectionToken);
  const withErrorLoggingUnless = di.inject(withErrorLoggingUnlessInjectionToken);

  const askAndLog = withErrorLoggingFor((name: string) => `[TEST]: ${name} failed`)(ask);

  await expect(askAndLog("a")).rejects.toBe(failure);
  await expect(withErrorLoggingUnless(TypeError)(ask)("b")).rejects.toBe(failure);
  await expect(withErrorLoggingUnless(RangeError)(ask)("c")).rejects.toBe(failure);

  // Three calls failed, but there are two entries: the call with "b" failed with the very class
  // that its decorator was told to expect.
  expect(entries).toMatchObject([
    { level: "error", message: "[TEST]: a failed", data: [failure] },
    { level: "error", message: "[UNEXPECTED ERROR]: no answer", data: [failure] },
  ]);
});
