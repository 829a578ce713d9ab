import { mkdir, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { observable, runInAction } from "mobx";
import { onTestFinished, vi } from "vitest";
import { closeApplicationInjectionToken } from "#core/application/contracts.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { homeDirectoryInjectionToken } from "#core/basics/contracts.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { computedMinuteIntervalInjectionToken } from "#core/timers/contracts.ts";
import { entityAggregatorMainFeature } from "#kube/entities/main/feature.ts";
import { entityAggregatorRendererFeature } from "#kube/entities/page/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { persistedStateForMainFeature } from "#storage/persisted-state/main/feature.ts";
import { openSecretStoreInjectionToken, type SecretStore } from "#storage/secrets/contracts.ts";
import { startStandInAws } from "#test/clouds/stand-in-aws.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { getOverrideOf, substitute } from "#testing/overrides.ts";
import { recordLog } from "#testing/record-log.ts";
import { awsEksCliCommandsFeature } from "./clusters/main/feature.ts";
import { awsEksEntityFeature } from "./feature.ts";
import { awsProfilesFeature } from "./profiles/main/feature.ts";

/** Turns texts around, so that none can be found that it holds. */
const keyring: SecretStore = {
  encrypt: (text) => Buffer.from(text).toReversed(),
  decrypt: (bytes) => Buffer.from(bytes.toReversed()).toString(),
};

/** Main and a window of a user who has these files, and the stand-in for AWS that they talk with. */
export const startWithAws = async ({
  config,
  credentials,
  main = [],
}: {
  readonly config?: string;
  readonly credentials?: string;
  readonly main?: readonly Feature[];
}) => {
  const aws = await startStandInAws();
  onTestFinished(aws.stop);
  const home = await createTemporaryFolder();

  for (const [name, text] of Object.entries({ config, credentials })) {
    if (text !== undefined) {
      await mkdir(join(home, ".aws"), { recursive: true });
      await writeFile(join(home, ".aws", name), text);
    }
  }

  vi.stubEnv("HOME", home);
  vi.stubEnv("AWS_ENDPOINT_URL", aws.endpoint);
  onTestFinished(() => void vi.unstubAllEnvs());

  const logged: string[] = [];
  const minute = observable.box(0);
  const processes = await connectProcesses({
    main: [
      fsMainFeature,
      persistedStateForMainFeature,
      entityAggregatorMainFeature,
      awsEksCliCommandsFeature,
      awsProfilesFeature,
      ...main,
    ],
    window: [entityAggregatorRendererFeature, awsEksEntityFeature],
    prepare: (di) => {
      substitute(di, homeDirectoryInjectionToken, home);
      substitute(di, directoryForUserDataInjectionToken, Promise.resolve(join(home, "user-data")));
      substitute(di, computedMinuteIntervalInjectionToken, minute);
      recordLog(di, logged, "silly");
      substitute(di, openSecretStoreInjectionToken, async () => keyring);
      getOverrideOf(di, openLinkInBrowserInjectionToken);
    },
  });

  // What it writes until then must not meet the end of the folder.
  onTestFinished(() => processes.main.inject(closeApplicationInjectionToken)());

  return {
    ...aws,
    ...processes,
    home,
    logged,
    passMinute: () => runInAction(() => minute.set(minute.get() + 1)),
  };
};
