/*
 * Connects a main process and a window for a test, signs people in through the platform's identity
 * server and hands back both containers. The environment is stubbed first, then the features start
 * with substitutes for the desktop, and the function returns once the window has its token store.
 * Addresses that would go to the browser land in a list, from which startSignIn takes the newest
 * for signIn to visit. It must be called inside a running test, whose end restores the
 * environment.
 */
import { join } from "node:path";
import { expect, onTestFinished, vi } from "vitest";
import { authTokenStoreStateInjectionToken } from "#account/contracts.ts";
import { ostrelPlatformClientMainFeature } from "#account/platform/main/feature.ts";
import { ostrelPlatformClientRendererFeature } from "#account/platform/page/feature.ts";
import { startAuthenticationChannel } from "#account/sign-in/contracts.ts";
import { ostrelIdAuthMainFeature } from "#account/sign-in/main/feature.ts";
import { ostrelIdWindowFeature } from "#account/tokens/page/feature.ts";
import { ostrelBuildEnvironmentInjectionToken } from "#core/application/contracts.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import type { Container } from "#core/container/di.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { onPowerResumeInjectable } from "#core/desktop-operations/main/contracts.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { persistedStateForMainFeature } from "#storage/persisted-state/main/feature.ts";
import { openSecretStoreInjectionToken } from "#storage/secrets/contracts.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { substitute } from "#testing/overrides.ts";
import { recordLog } from "#testing/record-log.ts";
import { visitIdentityServer } from "./browser.ts";

/** Lets the test read what is kept. */
const readableSecrets = {
  // The text is only turned into its UTF-8 bytes, and decrypt is the exact reverse.
  encrypt: (text: string) => new TextEncoder().encode(text),
  decrypt: (bytes: Uint8Array) => new TextDecoder().decode(bytes),
};

/** Main and a window in which nobody is signed in yet, with the platform that the environment leads to. */
export const startAccount = async (
  environment: Readonly<Record<string, string>>,
  /** What main has besides the account. */
  furtherFeatures: readonly Feature[] = [],
  substituteFurther: (di: Container) => void = () => {},
) => {
  const userData = await createTemporaryFolder();
  const logged: string[] = [];
  /** The addresses that were opened in the browser. */
  const opened: string[] = [];

  // Set before the processes are connected, so that features which read the environment as they
  // start find these values.
  for (const [name, value] of Object.entries(environment)) {
    vi.stubEnv(name, value);
  }

  onTestFinished(() => {
    vi.unstubAllEnvs();
  });

  const { main, window } = await connectProcesses({
    main: [
      fsMainFeature,
      persistedStateForMainFeature,
      ostrelIdAuthMainFeature,
      ostrelPlatformClientMainFeature,
      ...furtherFeatures,
    ],
    window: [ostrelIdWindowFeature, ostrelPlatformClientRendererFeature],
    prepare: (di) => {
      substitute(di, directoryForUserDataInjectionToken, Promise.resolve(userData));
      substitute(di, openSecretStoreInjectionToken, async () => readableSecrets);
      // Nothing is opened. The address is noted, and startSignIn waits for it.
      substitute(di, openLinkInBrowserInjectionToken, async (url) => void opened.push(url));
      substitute(di, ostrelBuildEnvironmentInjectionToken, "production");
      substitute(di, onPowerResumeInjectable, () => () => {});
      recordLog(di, logged, "silly");
      // Comes last, when the substitutes above are already in place.
      substituteFurther(di);
    },
  });
  // The store's state is empty at first, and signOut would do nothing without it.
  await expect.poll(() => window.inject(authTokenStoreStateInjectionToken).get()).toBeTruthy();

  // Begins a sign-in and stops where the browser would take over. The outcome is returned inside
  // an object because an async function would otherwise wait for it, and the caller could not
  // visit the address in the meantime.
  const startSignIn = async () => {
    const count = opened.length;
    const outcome = window.inject(requestFromChannelInjectionToken)(startAuthenticationChannel);
    // Counted before the request, so an earlier address isn't taken for the new one: with two
    // already opened, it waits for the third.
    await expect.poll(() => opened.length).toBe(count + 1);

    return { outcome, url: opened.at(-1) as string };
  };

  return {
    main,
    window,
    logged,
    storePath: join(userData, "extension-store/vovuravarev-ostrel-extension/auth-token-store.json"),

    startSignIn,

    // Visits the address as the given user, and only then waits for the outcome that the window's
    // request has been holding.
    signIn: async (as: string) => {
      const { outcome, url } = await startSignIn();
      await visitIdentityServer(url, as);

      return outcome;
    },

    signOut: () => window.inject(authTokenStoreStateInjectionToken).get()?.clear(),
  };
};
