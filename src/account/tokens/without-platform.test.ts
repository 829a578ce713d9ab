/*
 * Connects a main process with a window and asks both for the token store when no platform is
 * configured. Each must get an error result rather than wait for ever, and the secret store must
 * stay untouched.
 */
import { expect, it, vi } from "vitest";
import { waitForAuthTokenStoreInjectionToken } from "#account/contracts.ts";
import { ostrelBuildEnvironmentInjectionToken } from "#core/application/contracts.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { openSecretStoreInjectionToken } from "#storage/secrets/contracts.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { substitute } from "#testing/overrides.ts";
import { ostrelIdMainFeature } from "./main/feature.ts";
import { ostrelIdWindowFeature } from "./page/feature.ts";

it("asks for nobody's keyring where there is no platform, and keeps nobody waiting", async () => {
  const userData = await createTemporaryFolder();
  // Would open nothing if asked, but records the call.
  const openSecretStore = vi.fn(async () => undefined);
  const { main, window } = await connectProcesses({
    main: [fsMainFeature, ostrelIdMainFeature],
    window: [ostrelIdWindowFeature],
    prepare: (di) => {
      substitute(di, directoryForUserDataInjectionToken, Promise.resolve(userData));
      substitute(di, ostrelBuildEnvironmentInjectionToken, "production");
      substitute(di, openSecretStoreInjectionToken, openSecretStore);
    },
  });

  // The window is asked as well as main, because it learns of the failure from another process. A
  // wait that never settled would run into the test's timeout.
  for (const di of [main, window]) {
    expect(await di.inject(waitForAuthTokenStoreInjectionToken)()).toMatchObject({ isOk: false });
  }

  // Comes after both waits, when the opening has already been given up and a call would have been
  // recorded.
  expect(openSecretStore).not.toHaveBeenCalled();
});
