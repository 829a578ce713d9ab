import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { onTestFinished } from "vitest";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { instantiationDecoratorToken } from "#core/container/extension-tokens.ts";
import { type Feature, getFeature } from "#core/container/features/feature.ts";
import { getInjectable2 } from "#core/container/injectable.ts";

/** A folder for the data of one test, with a feature that has processes use it. */
export const createUserData = async (): Promise<{
  readonly userData: string;
  readonly userDataFeature: Feature;
}> => {
  const userData = await mkdtemp(join(tmpdir(), "ostrel-local-storage-"));
  onTestFinished(() => rm(userData, { recursive: true }));

  const userDataFeature = getFeature({
    id: "some-user-data",
    register: (di) =>
      di.register(
        getInjectable2({
          id: "some-user-data",
          injectionToken: instantiationDecoratorToken.for(directoryForUserDataInjectionToken),
          instantiate: () => () => () => () => async () => userData,
        }),
      ),
  });

  return { userData, userDataFeature };
};
