/*
 * Keeps the temporary credentials of profiles in one persisted, observable map from profile name
 * to credentials. Persisting, clearing, reading and renaming each wait for that map once, when
 * they are set up, and then work on it synchronously. They all share the same map, so a change by
 * one is seen at once by the others and by whatever observes it.
 */
import { observable, runInAction } from "mobx";
import type { RoleCredentials } from "#clouds/aws/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { logDebugInjectionToken } from "#core/logging/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { secretStorageKeyInjectionToken } from "#storage/secrets/contracts.ts";
import {
  awsCredentialsInjectionToken,
  clearAwsCredentialsInjectionToken,
  getAwsPersistedCredentialsInjectionToken,
  persistAwsCredentialsInjectionToken,
  renameAwsCredentialsInjectionToken,
} from "./contracts.ts";

/**
 * The storage key begins with the "aws-credentials" that is declared secret at the end, so the two
 * have to change together. The map is shallow: MobX notices when an entry is replaced, but not
 * when a field of one is changed in place.
 */
export const persistedAwsCredentialsInjectable = make("persisted-aws-credentials", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["aws-credentials", "aws-credentials"],
    observable.map<string, RoleCredentials>([], { deep: false }),
    isObject,
  ),
);

export const awsCredentialsInjectable = provide(awsCredentialsInjectionToken, (di) =>
  di.inject(persistedAwsCredentialsInjectable).promise(),
);

export const persistAwsCredentialsInjectable = provide(
  persistAwsCredentialsInjectionToken,
  async (di) => {
    const kept = await di.inject(awsCredentialsInjectionToken);
    const logDebug = di.inject(logDebugInjectionToken);

    // Replaces earlier credentials of the profile as a whole. Only the name goes into the log, not
    // the keys.
    return (profileName: string, credentials: RoleCredentials) => {
      logDebug(`Persisting AWS credentials for profile: ${profileName}`);
      runInAction(() => kept.set(profileName, credentials));
    };
  },
);

export const clearAwsCredentialsInjectable = provide(
  clearAwsCredentialsInjectionToken,
  async (di) => {
    const kept = await di.inject(awsCredentialsInjectionToken);

    // A profile without kept credentials is no error, as deleting a missing key does nothing.
    return (profileName: string) => void runInAction(() => kept.delete(profileName));
  },
);

export const getAwsPersistedCredentialsInjectable = provide(
  getAwsPersistedCredentialsInjectionToken,
  async (di) => {
    const kept = await di.inject(awsCredentialsInjectionToken);

    return (profileName: string) => {
      const credentials = kept.get(profileName);

      // The text of this error is also one of the markers in expired-token-errors.ts, which makes
      // a missing entry count as an expired token. Changing it here alone would break that.
      if (!credentials) {
        return result.error(new Error("Credentials not found"));
      }

      const { accessKeyId, secretAccessKey, sessionToken, expiration } = credentials;

      // Blank strings, which assuming a role stores for fields missing from the answer, are
      // refused here. The expiration needs only to be a number, and isn't compared with the
      // present time.
      return accessKeyId && secretAccessKey && sessionToken && typeof expiration === "number"
        ? result.ok({
            accessKeyId,
            secretAccessKey,
            sessionToken,
            expiration: new Date(expiration),
          })
        : result.error(new Error("Incomplete role credentials"));
    };
  },
);

export const renameAwsCredentialsInjectable = provide(
  renameAwsCredentialsInjectionToken,
  async (di) => {
    const kept = await di.inject(awsCredentialsInjectionToken);

    return ({
      profileName,
      newProfileName,
    }: {
      readonly profileName: string;
      readonly newProfileName: string;
    }) => {
      if (!profileName || !newProfileName) {
        return result.error("Both old and new profile names must be provided");
      }

      // Has to come before the next check, or a profile would be refused because of its own entry.
      if (profileName === newProfileName) {
        return result.ok();
      }

      // Refuses instead of overwriting the credentials of another profile.
      if (kept.has(newProfileName)) {
        return result.error(`Profile "${newProfileName}" already exists`);
      }

      const credentials = kept.get(profileName);

      // A profile with nothing kept is renamed with success, as there is nothing to move.
      if (credentials) {
        // One action for both steps, so that no reaction runs while the credentials stand under
        // neither name.
        runInAction(() => {
          kept.delete(profileName);
          kept.set(newProfileName, credentials);
        });
      }

      return result.ok();
    };
  },
);

/** Covers all that is kept under keys that begin so. */
export const awsCredentialsAreSecretInjectable = getInjectable({
  id: "aws-credentials-are-secret",
  injectionToken: secretStorageKeyInjectionToken,
  instantiate: () => ["aws-credentials"],
});
