import type { IObservableValue, ObservableMap } from "mobx";
import { getNavigatorItemKind, type NavigatorItem } from "#catalog/navigator-items/contracts.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import {
  getComputedChannel,
  getMessageChannel,
  getMessageChannelToMain,
  getRequestChannel,
} from "#core/messaging/contracts.ts";
import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";

// What main and windows agree on for the clusters of AWS. The user's profiles are folders in the catalog.

/** The folder of all profiles. */
export const awsEksRootKind = "AWSEKSRoot";

/** A profile of the user's files, which holds the clusters that it can see. Its id and name are the profile's. */
export const awsProfileKind = "AWSProfile";

/** A cluster that AWS is still creating, in the place where it will be. */
export const eksClusterInCreationKind = "AWSEKSClusterInCreation";

/** Stands in the place of the profiles of a user who has none. */
export const awsEksAddProfilePlaceholderKind = "AWSEKSAddProfilePlaceholder";

export type AwsProfileSpec = {
  readonly name?: string | undefined;
  /** Whether someone has to sign in with AWS IAM Identity Center. */
  readonly sso: boolean;
  /** When its temporary credentials expire, as an ISO text. */
  readonly expiration?: string | undefined;
  readonly ssoAccountId?: string | undefined;
};

export type AwsProfile = AwsProfileSpec & { readonly name: string };

/** The phases of a profile that say what keeps it from listing clusters. The reason says it to the user. */
export const awsProfilePhases = {
  available: "available",
  signInNeeded: "sign-in-needed",
  codeNeeded: "code-needed",
  keysNeeded: "keys-needed",
  regionsNeeded: "regions-needed",
  failed: "failed",
} as const;

export type AwsProfilePhase = (typeof awsProfilePhases)[keyof typeof awsProfilePhases];

/** Whether an error means that credentials have expired, or are not there. */
export const isTokenExpiredErrorInjectionToken =
  getServiceInjectionToken<(error: unknown) => boolean>("is-token-expired");

// The rows in the navigator

export const awsEksNavigatorItemKind = getNavigatorItemKind<NavigatorItem, []>()("aws-eks");

export const awsProfileNavigatorItemKind = getNavigatorItemKind<
  NavigatorItem,
  [profileName: string]
>()("aws-profile");

/** The regions that the user has chosen for a profile that may not list them, by its name. */
export const manualEksRegionsInjectionToken =
  getServiceInjectionToken<Promise<ObservableMap<string, readonly string[]>>>("manual-eks-regions");

/** Grows with every change of these regions. */
export const manualEksRegionsRevisionInjectionToken = getServiceInjectionToken<
  IObservableValue<number>
>("manual-eks-regions-revision");

type AwsRegion = {
  /** "eu-north-1" */
  readonly id: string;
  /** "Europe (Stockholm)" */
  readonly description: string;
  /** Those of China and of the government of the USA stand apart: "aws-cn". */
  readonly partition: string;
};

/** All regions that there are, whether or not the user has turned them on. */
export const listAwsRegionsInjectable =
  getSharedFunction<() => Promise<readonly AwsRegion[]>>("list-aws-regions");

// Signing in with AWS IAM Identity Center: the user confirms it in his browser

export type AwsSsoSignIn = {
  /** Where to confirm it. */
  readonly verificationUri: string;
  /** What the browser shows, too, if it is the same sign-in. */
  readonly userCode: string;
};

export type AwsSsoAccount = {
  readonly accountId: string;
  readonly accountName: string;
};

/** The region in which a portal lives that users sign in at, if it is one. */
export const findSsoRegionInjectable =
  getSharedFunction<(startUrl: string) => Promise<string | undefined>>("find-aws-sso-region");

/** Begins the sign-in of a profile. Gives nothing if an earlier one still holds. */
export const requestAwsProfileActivationChannel = getRequestChannel<
  string,
  Result<AwsSsoSignIn | undefined, string>
>("request-aws-profile-activation-channel");

/** Ends once the user has confirmed it, and the profile has its credentials. */
export const waitForGetRoleCredentialsChannel = getRequestChannel<
  string,
  Result<undefined, string>
>("wait-for-get-role-credentials");

/** Begins a sign-in for a profile that is yet to be made. */
export const requestTemporaryAwsProfileActivationChannel = getRequestChannel<
  { readonly startUrl: string; readonly ssoRegion: string },
  Result<AwsSsoSignIn, string>
>("request-temporary-aws-profile-activation-channel");

/** Ends once the user has confirmed it, with what he may use. */
export const waitForAccountsChannel = getRequestChannel<
  void,
  Result<{ readonly accessToken: string; readonly accounts: readonly AwsSsoAccount[] }, string>
>("wait-for-accounts-channel");

/** Lists the names of the roles that he may have in one of these accounts. */
export const listAwsSsoRolesChannel = getRequestChannel<
  { readonly accessToken: string; readonly ssoRegion: string; readonly accountId: string },
  Result<readonly string[], string>
>("list-aws-sso-roles");

export const cancelVerificationChannel = getMessageChannelToMain("cancel-verification-channel");

// Credentials

/** Tells the name of a profile whose credentials have been renewed. */
export const awsCredentialsUpdatedChannel = getMessageChannel<string>(
  "aws-credentials-updated-channel",
);

/** Tells once of each credential that has expired and that only the user can renew. */
export const credentialsExpiredChannel = getMessageChannel<{
  readonly profileName: string;
  /** What it takes. */
  readonly phase: AwsProfilePhase;
}>("credentials-expired-channel");

/** Checks the credentials of a profile anew. */
export const reloadAwsCredentialsStatusChannel = getRequestChannel<string>(
  "reload-aws-credentials-status-channel",
);

/** Changes the session token of a profile whose keys another program of the user renews. */
export const refreshSessionTokenChannel = getRequestChannel<
  {
    readonly profileName: string;
    readonly sessionToken: string;
    readonly accessKeyId?: string;
    readonly secretAccessKey?: string;
  },
  Result<undefined, Error>
>("refresh-session-token-channel");

/** Why the code of a device didn't lead to credentials. */
export type MfaFailure = {
  readonly kind: "wrong-code" | "sign-in-needed" | "refused";
  readonly message: string;
};

export const assumeAwsRoleWithMfaChannel = getRequestChannel<
  { readonly profileName: string; readonly tokenCode: string },
  Result<undefined, MfaFailure>
>("assume-aws-role-with-mfa");

export const obtainAndPersistRoleCredentialsChannel = getRequestChannel<
  {
    readonly profileName: string;
    readonly roleName: string;
    readonly ssoRegion: string;
    readonly accessToken: string;
    readonly accountId: string;
  },
  Result<undefined, string>
>("obtain-role-credentials-channel");

export const renameRoleCredentialsChannel = getRequestChannel<
  { readonly profileName: string; readonly newProfileName: string },
  Result<undefined>
>("rename-role-credentials-channel");

export const clearRoleCredentialsChannel = getRequestChannel<string>(
  "clear-role-credentials-channel",
);

/** The environment in which the tools of AWS use a profile. */
type AwsEnvironment = Readonly<Record<string, string>>;

export const getResolvedAwsCredentialsChannel = getRequestChannel<
  string,
  Result<AwsEnvironment, Error>
>("get-resolved-aws-credentials-channel");

// Profiles

/** Follows the user's profiles, which nobody has read before somebody asks. */
export const awsEksProfilesChannel = getComputedChannel<readonly AwsProfile[]>("aws-eks-profiles");

export const listAwsProfilesChannel = getRequestChannel<void, Result<readonly AwsProfile[], Error>>(
  "list-aws-profiles-channel",
);

/** Says that the user's files have changed. */
export const triggerReloadAwsConfigFileChannel = getMessageChannelToMain(
  "reload-aws-config-file-channel",
);

export const createSsoAwsProfileChannel = getRequestChannel<
  {
    readonly profileName: string;
    readonly ssoRegion: string;
    readonly startUrl: string;
    readonly ssoAccountId: string;
    readonly ssoRoleName: string;
  },
  Result<undefined, string>
>("create-sso-aws-profile");

/** Adds a profile for a user's keys, and names it after that user. */
export const createIamUserAwsProfileChannel = getRequestChannel<
  {
    readonly accessKeyId: string;
    readonly secretAccessKey: string;
    readonly sessionToken?: string;
  },
  Result<{ readonly profileName: string }, Error>
>("create-iam-user-aws-profile");

export type RoleCredentials = {
  readonly accessKeyId: string;
  readonly secretAccessKey: string;
  readonly sessionToken: string;
  /** In milliseconds since the epoch. */
  readonly expiration: number;
};

type MfaError = { readonly kind: "mfa"; readonly failure: MfaFailure };

/** Adds a profile for a role, which is assumed with the credentials of the named profile. */
export const createIamRoleAwsProfileChannel = getRequestChannel<
  {
    readonly profileName: string;
    readonly roleArn: string;
    readonly sessionName?: string;
    readonly mfa?: { readonly serialNumber: string; readonly tokenCode: string };
  },
  Result<{ readonly profileName: string; readonly credentials: RoleCredentials }, Error | MfaError>
>("create-iam-role-aws-profile");

export const renameAwsProfileChannel = getRequestChannel<
  { readonly profileName: string; readonly newProfileName: string },
  Result<undefined, Error>
>("rename-aws-profile");

export const removeAwsProfileChannel = getRequestChannel<string, Result<undefined, Error>>(
  "remove-aws-profile",
);
