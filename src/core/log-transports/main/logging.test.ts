/*
 * Tests logging across two connected processes, with real files in a temporary folder. Entries
 * logged in the window travel to main and end up in the renderer's file; main's own go to its file
 * and to the console. The table at the end checks by itself how the level of the console is
 * chosen.
 */
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { computed } from "mobx";
import { expect, it, vi } from "vitest";
import { closeApplicationInjectionToken } from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { loggerInjectionToken } from "#core/logging/contracts.ts";
import {
  environmentVariableInjectionToken2,
  isDebuggingInjectable,
} from "#core/platform/contracts.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
// biome-ignore lint/plugin: the two processes meet here
import { loggerFeatureForRenderer } from "../page/feature.ts";
import { logLevelInjectable } from "./console.ts";
import { loggerFeatureForMain } from "./feature.ts";
import { appInstanceDirectoryInjectable } from "./files.ts";

const connect = async () => {
  const folder = await createTemporaryFolder();
  // Keeps the test output quiet. `console.log` is left out here, because the first test spies on
  // it to see what main's console transport prints.
  vi.spyOn(console, "info").mockReturnValue();
  vi.spyOn(console, "warn").mockReturnValue();
  vi.spyOn(console, "error").mockReturnValue();

  const processes = await connectProcesses({
    main: [loggerFeatureForMain],
    window: [loggerFeatureForRenderer],
  });
  // Puts the files directly into the temporary folder, where a real run would use a folder named
  // after its start.
  processes.main.override(appInstanceDirectoryInjectable, async () => folder);

  return { ...processes, folder };
};

it("has written the entries of every process by the time that the application has closed", async () => {
  const log = vi.spyOn(console, "log").mockReturnValue();
  const { main, window, closePage, folder } = await connect();

  // An object with a function and a reference to itself: neither may stop the entry on its way to
  // main, and the file shows them as "[Function]" and "[Circular]".
  const state: { self?: unknown; open: () => void } = { open: () => {} };
  state.self = state;
  const cause = new Error("no route");
  const pageLogger = window.inject(loggerInjectionToken);
  pageLogger.info("[PAGE]: Shown", state);
  pageLogger.debug("[PAGE]: Not for files");
  pageLogger.error("[PAGE]: Failed", new Error("no answer", { cause }));
  main.inject(loggerInjectionToken).debug("[TRAY]: Shown");

  await window.inject(closeApplicationInjectionToken)();
  // Logged after closing was asked for and awaited, and still expected in the file.
  pageLogger.warn("[PAGE]: Gone");
  // The connection is closed when all that was sent has arrived.
  setImmediate(closePage);
  // Polled, because entries from the window arrive some time after they are sent. The pattern is
  // anchored at both ends, so the debug entry of the page would make it fail.
  await expect
    .poll(() => readFile(join(folder, "ostrel-renderer-root-frame.log"), "utf8"))
    .toMatch(
      /^\S+Z info: \t\[PAGE\]: Shown { open: '\[Function\]', self: '\[Circular\]' }\n\S+Z error: \t\[PAGE\]: Failed { error: 'Error: no answer\\n.+Cause: Error: no route\\n.+' }\n\S+Z warn: \t\[PAGE\]: Gone\n$/,
    );

  main.inject(loggerInjectionToken).info("[TRAY]: Gone");
  // No polling after this: once closing has settled, main's file must already be complete.
  await main.inject(closeApplicationInjectionToken)();

  expect(await readFile(join(folder, "ostrel-main.log"), "utf8")).toMatch(
    /^\S+Z debug: \t\[TRAY\]: Shown\n\S+Z info: \t\[TRAY\]: Gone\n$/,
  );
  // Main's debug entry is in the file but not here, and what the page logged doesn't reach this
  // console either.
  expect(log).toHaveBeenCalledExactlyOnceWith(expect.stringContaining("[TRAY]: Gone"));
});

it("holds the last error of a page that goes down", async () => {
  const { window, closePage, folder } = await connect();

  window.inject(loggerInjectionToken).info("[PAGE]: Shown");
  window.inject(loggerInjectionToken).error("[PAGE]: Out of memory");
  // The page closes right after it has logged, with no wait for the entries to arrive.
  setImmediate(closePage);

  await expect
    .poll(() => readFile(join(folder, "ostrel-renderer-root-frame.log"), "utf8"))
    .toMatch(/Shown\n.+Out of memory\n$/);
});

// Case doesn't matter, so "DEBUG" counts. "verbose", an empty text and an unset variable name no
// level, and then the debugger decides between "debug" and "info".
it.each([
  ["DEBUG", false, "debug"],
  ["verbose", false, "info"],
  ["", true, "debug"],
  [undefined, false, "info"],
])("with LOG_LEVEL=%s, and a debugger %s, tells the console of %s", (value, isDebugging, level) => {
  const di = createContainer("test");
  di.permitSideEffects();
  di.register(
    logLevelInjectable,
    isDebuggingInjectable,
    getInjectable2({
      id: "environment",
      injectionToken: environmentVariableInjectionToken2,
      // Answers with `value` whatever name is asked for, wrapped in a `computed` because the level
      // is read with `get()`.
      instantiate: () => () => computed(() => value),
    }),
  );
  di.override(isDebuggingInjectable, () => isDebugging);

  expect(di.inject(logLevelInjectable)).toBe(level);
});
