import type { IObservableValue } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { EntityStatus } from "#kube/entities/contracts.ts";

/** Asks AWS whom the credentials of a profile belong to, and renews them if they have expired. */
export const checkAwsCredentialsInjectionToken =
  getServiceInjectionToken<(profileName: string) => Promise<Result<string, Error>>>(
    "check-aws-credentials",
  );

/**
 * Renews what has expired, and throws where only the user can do that. All who need the code of one device wait
 * together for him to enter it.
 */
export const renewExpiredAwsCredentialsInjectionToken = getServiceInjectionToken<
  (profileName: string) => Promise<void>
>("renew-expired-aws-credentials");

/** Whether a profile can be used, and what keeps it from that. */
export type AwsCredentialStatus = {
  readonly isActive: IObservableValue<boolean>;
  /** Why the regions of the profile could not be listed last. */
  readonly regionListError: IObservableValue<Error | undefined>;
  /** The same for the user. */
  readonly entityStatus: IObservableValue<EntityStatus>;
  readonly setRegionListError: (error: Error | undefined) => Promise<void>;
  /** Checks the credentials. Without `force` a recent check will do. */
  readonly refresh: (options: { readonly force: boolean }) => Promise<void>;
};

export const awsCredentialStatusInjectionToken = getInjectionToken2<
  (profileName: string) => AwsCredentialStatus
>({ id: "aws-credential-status", cardinality: "one" })();

/** Forgets what was listed for a profile that has gone. Its chosen regions move to its new name, if it has one. */
export const forgetAwsProfileInjectionToken =
  getServiceInjectionToken<(profileName: string, newProfileName?: string) => Promise<void>>(
    "forget-aws-profile",
  );
