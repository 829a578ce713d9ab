import { existsSync } from "node:fs";
import { readFile, rm, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { observable, runInAction } from "mobx";
import { expect, onTestFinished, vi } from "vitest";
import { closeApplicationInjectionToken } from "#core/application/contracts.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { computedMinuteIntervalInjectionToken } from "#core/timers/contracts.ts";
import { entityAggregatorMainFeature } from "#kube/entities/main/feature.ts";
import { entityAggregatorRendererFeature } from "#kube/entities/page/feature.ts";
import { httpsProxyUserPreferenceInjectionToken } from "#settings/proxies/contracts.ts";
import { getCAsInjectionToken } from "#storage/certificates/contracts.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { persistedStateForMainFeature } from "#storage/persisted-state/main/feature.ts";
import { openSecretStoreInjectionToken, type SecretStore } from "#storage/secrets/contracts.ts";
import { startStandInInternet } from "#test/clouds/stand-in-internet.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { substitute } from "#testing/overrides.ts";
import { recordLog } from "#testing/record-log.ts";

/** Turns texts around, so that none can be found that it holds. */
const keyring: SecretStore = {
  // The bytes are reversed, not the characters, so texts beyond ASCII survive as well: "é" is C3
  // A9, is kept as A9 C3, and comes back whole.
  encrypt: (text) => Buffer.from(text).toReversed(),
  decrypt: (bytes) => Buffer.from(bytes.toReversed()).toString(),
};

/** Main and a window that reach the stand-ins for these hosts behind the proxy of the preferences. */
export const startWithHosts = async ({
  hosts,
  main,
  window,
  home: givenHome,
}: {
  readonly hosts: Parameters<typeof startStandInInternet>[0];
  readonly main: readonly Feature[];
  readonly window: readonly Feature[];
  /** With what an earlier start has left there. */
  readonly home?: string | undefined;
}) => {
  const internet = await startStandInInternet(hosts);
  onTestFinished(internet.stop);
  // A test can pass the home of an earlier start to see what the application finds again after a
  // restart.
  const home = givenHome ?? (await createTemporaryFolder());
  const opened = join(home, "opened");
  const browser = join(home, "browser");
  // The script writes the link beside its target and then renames it. A rename shows the file all
  // at once, so the waiting helper can't read half a link.
  await writeFile(
    browser,
    `#!/bin/sh\necho "$1" > "${opened}.new" && mv "${opened}.new" "${opened}"\n`,
    {
      mode: 0o755,
    },
  );
  // Tools that start a browser by this variable run the script, and so leave their link in the
  // file.
  vi.stubEnv("BROWSER", browser);
  onTestFinished(() => void vi.unstubAllEnvs());

  const certificate = join(home, "certificate.pem");
  await writeFile(certificate, internet.certificate);

  const logged: string[] = [];
  // Takes the place of the timer, so that what depends on the minute runs again only when the test
  // says so.
  const minute = observable.box(0);
  const processes = await connectProcesses({
    main: [fsMainFeature, persistedStateForMainFeature, entityAggregatorMainFeature, ...main],
    window: [entityAggregatorRendererFeature, ...window],
    // The substitutes have to be in place before the features start, as these may read the folder,
    // the proxy or the certificates at once.
    prepare: (di) => {
      substitute(di, directoryForUserDataInjectionToken, Promise.resolve(join(home, "user-data")));
      substitute(di, computedMinuteIntervalInjectionToken, minute);
      substitute(di, openSecretStoreInjectionToken, async () => keyring);
      // Links that the application opens by itself go to the same file as those given to the
      // script.
      substitute(di, openLinkInBrowserInjectionToken, async (address) =>
        writeFile(opened, address),
      );
      recordLog(di, logged, "silly");
      substitute(
        di,
        httpsProxyUserPreferenceInjectionToken,
        Promise.resolve(observable.box<string | undefined>(internet.address)),
      );
      substitute(di, getCAsInjectionToken, async () => [internet.certificate]);
    },
  });

  // What it writes until then must not meet the end of the folder.
  onTestFinished(() => processes.main.inject(closeApplicationInjectionToken)());

  /** Does in the browser what the user does there. */
  const signInInBrowser = async (doBefore: (back: URL) => Promise<void> = async () => {}) => {
    // The link comes from another process or a later step, so its file is polled for, up to five
    // seconds.
    await expect.poll(() => existsSync(opened), { timeout: 5_000 }).toBe(true);
    const { searchParams } = new URL((await readFile(opened, "utf8")).trim());
    // Without this, a second sign-in in the same test would find the old link and answer with a
    // state that is no longer valid.
    await rm(opened);
    const back = new URL(searchParams.get("redirect_uri") ?? "");
    back.searchParams.set("code", "anna");
    // The state goes back unchanged, since an OAuth client refuses an answer whose state is not
    // the one it sent.
    back.searchParams.set("state", searchParams.get("state") ?? "");
    // Gives a test the moment between the user's consent and the return to the application, along
    // with the address, which it may still change.
    await doBefore(back);
    // The page that it leads to goes with the sign-in.
    await fetch(back, { redirect: "manual" });
  };

  return {
    ...processes,
    requests: internet.requests,
    setTroubleOf: internet.setTroubleOf,
    proxy: internet.address,
    certificate,
    home,
    logged,
    signInInBrowser,
    // Any new value will do, as observers react to the change and not to the number.
    passMinute: () => runInAction(() => minute.set(minute.get() + 1)),
  };
};
