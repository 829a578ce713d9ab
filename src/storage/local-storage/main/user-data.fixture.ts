/*
 * Gives a test a temporary folder of its own, and a feature that puts this folder in place of the
 * directory for user data.
 */
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { instantiationDecoratorToken } from "#core/container/extension-tokens.ts";
import { type Feature, getFeature } from "#core/container/features/feature.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";

/** A folder for the data of one test, with a feature that has processes use it. */
export const createUserData = async (): Promise<{
  readonly userData: string;
  readonly userDataFeature: Feature;
}> => {
  const userData = await createTemporaryFolder();

  const userDataFeature = getFeature({
    id: "some-user-data",
    register: (di) =>
      di.register(
        getInjectable2({
          id: "some-user-data",
          injectionToken: instantiationDecoratorToken.for(directoryForUserDataInjectionToken),
          // None of the layers looks at its arguments, so the decorated instantiation isn't called
          // from here, and the token gives a promise of the test's folder.
          instantiate: () => () => () => () => async () => userData,
        }),
      ),
  });

  return { userData, userDataFeature };
};
