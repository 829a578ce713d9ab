import { join } from "node:path";
import { onTestFinished } from "vitest";
import { startApplicationInjectionToken } from "#core/application/contracts.ts";
import type { Container } from "#core/container/di.ts";
import {
  desktopInjectionToken,
  earlyStartInjectionToken,
} from "#core/desktop-access/main/contracts.ts";
import {
  getPathToApplicationInjectable,
  setNamedAppPathInjectable,
} from "#core/desktop-operations/main/contracts.ts";
import { exitProcessInjectable } from "#core/desktop-operations/main/end.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import { startEarly } from "#start/main/early-start.ts";
import { substitute } from "#testing/overrides.ts";

/**
 * Runs the main process in that of a test, up to its end. The folder holds the pages in `static`, and what
 * the application keeps in `user-data`.
 */
export const runMain = async (di: Container, folder: string) => {
  const userDataFolder = join(folder, "user-data");
  const ended = Promise.withResolvers<number>();
  di.inject(setNamedAppPathInjectable)("userData", userDataFolder);
  substitute(di, getPathToApplicationInjectable, () => folder);
  const earlyStart = expectDefined(await startEarly("ostrel", userDataFolder));
  substitute(di, earlyStartInjectionToken, earlyStart);
  substitute(di, exitProcessInjectable, (code) => {
    // The process stays, for the next test.
    earlyStart.letOthersStart();
    ended.resolve(code);
  });
  await di.inject(startApplicationInjectionToken)();

  const desktop = di.inject(desktopInjectionToken);
  const end = async () => {
    await desktop.quit();

    return ended.promise;
  };
  onTestFinished(async () => void (await end()));

  return { desktop, end, ended: ended.promise };
};
