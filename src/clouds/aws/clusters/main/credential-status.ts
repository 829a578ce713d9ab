/*
 * Holds, for each profile name, whether its credentials work and what the user is told about them.
 * A check and a listing of regions both report through setRegionListError, which has
 * describeFailure turn an error into a phase with a short reason. Those who call refresh at the
 * same time share one check, and a recent one is used again unless force is set. The channel
 * listener forces a check and then raises the discovery revision, which has regions listed anew.
 */
import { observable, runInAction } from "mobx";
import {
  type AwsProfilePhase,
  awsProfileKind,
  awsProfilePhases,
  isTokenExpiredErrorInjectionToken,
  reloadAwsCredentialsStatusChannel,
} from "#clouds/aws/contracts.ts";
import { loadAwsSharedConfigFilesInjectionToken } from "#clouds/aws/files/main/contracts.ts";
import { MfaRequiredError } from "#clouds/aws/sign-in/main/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { kindOfError } from "#core/utilities/errors/errors.ts";
import {
  type EntityStatus,
  entityApiVersion,
  entityStatusSourceInjectionToken,
} from "#kube/entities/contracts.ts";
import {
  type AwsCredentialStatus,
  awsCredentialStatusInjectionToken,
  checkAwsCredentialsInjectionToken,
} from "./contracts.ts";
import { deniedRegionsInjectable } from "./denied-regions.ts";
import { getPhaseOfExpired } from "./phase-of-expired.ts";
import { awsDiscoveryRevisionInjectable } from "./revisions.ts";

/**
 * Counted from the end of the last check: without force, 10,000 ms later it will still do, and
 * 10,001 ms later a new one starts.
 */
const recentlyInMilliseconds = 10_000;

/**
 * One object serves all profiles, so setting it again is no change to MobX and wakes no watcher.
 */
const available: EntityStatus = { phase: awsProfilePhases.available, reason: "" };

/** Whether a policy forbids what was asked for, however often it is asked. */
export const isRefusedByPolicy = (error: unknown): boolean =>
  /AccessDenied|UnauthorizedOperation/.test(kindOfError(error));

/** Says which regions could not be asked, though the credentials are good. */
export class ListingError extends Error {
  override readonly name = "ListingError";
}

/** Says that no region lets the profile list clusters. */
export class NoClustersAllowedError extends Error {
  override readonly name = "NoClustersAllowedError";
}

/**
 * A phase without an entry here, such as failed, gets its reason from the message.
 */
const reasons: Partial<Record<AwsProfilePhase, string>> = {
  [awsProfilePhases.signInNeeded]: "Sign in",
  [awsProfilePhases.keysNeeded]: "New keys needed",
};

const getReasonOfFailure = (message: string) =>
  message.includes("Could not resolve credentials") ? "No keys" : "Can't be used";

/** Says what the user can do about a profile that lists no clusters. */
export const describeFailureInjectable = make("describe-failure-of-aws-profile", (di) => {
  const isTokenExpired = di.inject(isTokenExpiredErrorInjectionToken);

  // The errors that speak for themselves are told apart first, so the files are read only for what
  // is left.
  return async (profileName: string, error: Error): Promise<EntityStatus> => {
    const message = formatUnknownError(error);

    if (error instanceof MfaRequiredError) {
      return { phase: awsProfilePhases.codeNeeded, reason: "Code needed", message };
    }

    if (isRefusedByPolicy(error)) {
      return { phase: awsProfilePhases.regionsNeeded, reason: "May not list regions", message };
    }

    if (error instanceof NoClustersAllowedError) {
      return { phase: awsProfilePhases.failed, reason: "No access", message };
    }

    if (error instanceof ListingError) {
      return { phase: awsProfilePhases.failed, reason: "Listing failed", message };
    }

    // Files that can't be read leave the phase at failed, even when the token has expired.
    const files = await di.inject(loadAwsSharedConfigFilesInjectionToken)();

    const phase =
      files.isOk && isTokenExpired(error)
        ? getPhaseOfExpired(profileName, files.value)
        : awsProfilePhases.failed;

    // The phase signInNeeded gives "Sign in". The phase failed has no entry, so a message with
    // "Could not resolve credentials" gives "No keys" and others "Can't be used".
    return { phase, reason: reasons[phase] ?? getReasonOfFailure(message), message };
  };
});

export const awsCredentialStatusInjectable = getInjectable({
  id: "aws-credential-status",
  injectionToken: awsCredentialStatusInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, profileName: string): AwsCredentialStatus => {
    const describeFailure = di.inject(describeFailureInjectable);
    const isActive = observable.box(false);
    const regionListError = observable.box<Error | undefined>(undefined, { deep: false });
    const entityStatus = observable.box(available, { deep: false });
    let checking: Promise<void> | undefined;
    // Makes the first refresh start a check even without force, since the time passed is then
    // infinite.
    let checkedAt = Number.NEGATIVE_INFINITY;

    const setRegionListError = async (error: Error | undefined) => {
      const status = error ? await describeFailure(profileName, error) : available;

      // What follows an await needs an action of its own. One action for both boxes keeps watchers
      // from seeing a new error beside an old status.
      runInAction(() => {
        regionListError.set(error);
        entityStatus.set(status);
      });
    };

    const check = async () => {
      const checked = await di.inject(checkAwsCredentialsInjectionToken)(profileName);

      // That the credentials are good says nothing of why regions could not be listed with them.
      if (!checked.isOk || !isActive.get()) {
        // A good check comes here only if the profile was inactive before. That clears the error
        // of the bad credentials, while a profile that stays active keeps its error about regions.
        await setRegionListError(checked.isOk ? undefined : checked.error);
      }

      // Set after the error, so whoever sees the profile become inactive finds the reason in
      // place.
      runInAction(() => isActive.set(checked.isOk));
      // A failed check counts as recent too. One that throws does not get here, so the next
      // refresh asks again.
      checkedAt = Date.now();
    };

    return {
      isActive,
      regionListError,
      entityStatus,
      setRegionListError,
      refresh: async ({ force }) => {
        if (force || Date.now() - checkedAt > recentlyInMilliseconds) {
          // Even a forced call joins a check that is under way. Clearing the field at the end lets
          // the next one start.
          checking ??= check().finally(() => {
            checking = undefined;
          });
        }

        await checking;
      },
    };
  },
});

export const awsProfileStatusSourceInjectable = getInjectable({
  id: "aws-profile-entity-status-source",
  injectionToken: entityStatusSourceInjectionToken,
  instantiate: (di) => ({
    forEntityKind: { apiVersion: entityApiVersion, kind: awsProfileKind },
    watchForEntityStatus: (profileName: string) =>
      di.inject(awsCredentialStatusInjectionToken, profileName).entityStatus,
  }),
});

export const reloadCredentialsStatusAnswer = getRequestChannelListenerInjectable({
  channel: reloadAwsCredentialsStatusChannel,
  // The order matters: denials are forgotten and the credentials checked before the revision
  // changes, so the listing that it sets off asks all regions and finds a recent check.
  getHandler: (di) => async (profileName) => {
    di.inject(deniedRegionsInjectable, profileName).forget();
    await di.inject(awsCredentialStatusInjectionToken, profileName).refresh({ force: true });

    // One sign-in serves many profiles.
    const revision = di.inject(awsDiscoveryRevisionInjectable);
    runInAction(() => revision.set(revision.get() + 1));
  },
});
