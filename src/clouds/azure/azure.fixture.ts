import { existsSync } from "node:fs";
import { readFile, rm, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { observable, runInAction } from "mobx";
import { expect, onTestFinished, vi } from "vitest";
import { closeApplicationInjectionToken } from "#core/application/contracts.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import type { Container } from "#core/container/di.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { computedMinuteIntervalInjectionToken } from "#core/timers/contracts.ts";
import { entityAggregatorMainFeature } from "#kube/entities/main/feature.ts";
import { entityAggregatorRendererFeature } from "#kube/entities/page/feature.ts";
import { httpsProxyUserPreferenceInjectionToken } from "#settings/proxies/contracts.ts";
import { getCAsInjectionToken } from "#storage/certificates/contracts.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { persistedStateForMainFeature } from "#storage/persisted-state/main/feature.ts";
import { openSecretStoreInjectionToken, type SecretStore } from "#storage/secrets/contracts.ts";
import { createStandInAzure } from "#test/clouds/stand-in-azure.ts";
import { startStandInInternet } from "#test/clouds/stand-in-internet.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { substitute } from "#testing/overrides.ts";
import { recordLog } from "#testing/record-log.ts";
import { azureAksCliCommandsFeature } from "./clusters/main/feature.ts";
import { azureAKSFeature } from "./feature.ts";
import { azureAKSMainFeature } from "./organizations/main/feature.ts";
import { loginInteractiveBrowserDeviceChannel } from "./sign-in/contracts.ts";
import { azureSsoFeature } from "./sign-in/feature.ts";

/** Turns texts around, so that none can be found that it holds. */
const keyring: SecretStore = {
  // Bytes are turned around, not characters, so a text with multi-byte characters survives the way
  // back. "abc" is stored as "cba".
  encrypt: (text) => Buffer.from(text).toReversed(),
  // `toReversed` gives a plain Uint8Array, whose `toString` would list numbers; the outer
  // `Buffer.from` is what makes text of it.
  decrypt: (bytes) => Buffer.from(bytes.toReversed()).toString(),
};

/** Main and a window that reach the stand-in for Azure behind the proxy of the preferences. */
export const startWithAzure = async ({
  home: givenHome,
  azure = createStandInAzure(),
}: {
  /**
   * Handing in the folder of an earlier start makes this one find the files which that one left,
   * as after a restart.
   */
  readonly home?: string;
  readonly azure?: ReturnType<typeof createStandInAzure>;
} = {}) => {
  const internet = await startStandInInternet(azure.hosts);
  onTestFinished(internet.stop);
  const home = givenHome ?? (await createTemporaryFolder());
  const opened = join(home, "opened");
  const browser = join(home, "browser");
  // The address is written beside its place and then moved there. Whoever waits for `opened` to
  // exist therefore never reads a half-written address. Without the executable mode the script
  // could not be started.
  await writeFile(
    browser,
    `#!/bin/sh\necho "$1" > "${opened}.new" && mv "${opened}.new" "${opened}"\n`,
    {
      mode: 0o755,
    },
  );
  vi.stubEnv("BROWSER", browser);
  onTestFinished(() => void vi.unstubAllEnvs());

  const certificate = join(home, "certificate.pem");
  await writeFile(certificate, internet.certificate);

  const logged: string[] = [];
  // A counter in place of the clock: whoever reads it runs again when `passMinute` raises it, so
  // no test has to wait for a real minute.
  const minute = observable.box(0);
  const processes = await connectProcesses({
    main: [
      fsMainFeature,
      persistedStateForMainFeature,
      entityAggregatorMainFeature,
      azureAksCliCommandsFeature,
      azureAKSMainFeature,
    ],
    window: [entityAggregatorRendererFeature, azureAKSFeature, azureSsoFeature],
    prepare: (di) => {
      substitute(di, directoryForUserDataInjectionToken, Promise.resolve(join(home, "user-data")));
      substitute(di, computedMinuteIntervalInjectionToken, minute);
      substitute(di, openSecretStoreInjectionToken, async () => keyring);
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
  const signInInBrowser = async (doBefore = async () => {}) => {
    await expect.poll(() => existsSync(opened), { timeout: 5_000 }).toBe(true);
    const { searchParams } = new URL((await readFile(opened, "utf8")).trim());
    // Taken away so that the next sign-in waits for its own address and does not read this one
    // again.
    await rm(opened);
    const back = new URL(searchParams.get("redirect_uri") ?? "");
    // The code names who signs in, and the state goes back as it came, so that the answer belongs
    // to the request that opened the page.
    back.searchParams.set("code", "anna");
    back.searchParams.set("state", searchParams.get("state") ?? "");
    // Runs while the page is open and the sign-in still waits, the moment at which a test can
    // interfere.
    await doBefore();
    // The page that it leads to goes with the sign-in.
    await fetch(back, { redirect: "manual" });
  };

  const signIn = async (di: Container = processes.window) => {
    const answer = di.inject(requestFromChannelInjectionToken)(
      loginInteractiveBrowserDeviceChannel,
      undefined,
    );
    // The answer comes only once the browser has been sent back, so the request is made first and
    // awaited last. Awaiting it above would wait forever.
    await signInInBrowser();

    return answer;
  };

  return {
    ...processes,
    azure,
    world: azure.world,
    requests: internet.requests,
    proxy: internet.address,
    certificate,
    home,
    logged,
    signIn,
    signInInBrowser,
    passMinute: () => runInAction(() => minute.set(minute.get() + 1)),
  };
};
