import type { ObservableMap } from "mobx";
import type { RoleCredentials } from "#clouds/aws/contracts.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";

// Profiles with keys find them in the user's files. Those that sign in or assume a role get credentials for
// some hours, which the application keeps for them.

type AwsCredentials = {
  readonly accessKeyId: string;
  readonly secretAccessKey: string;
  readonly sessionToken?: string;
  readonly expiration?: Date;
};

/** The function that the clients of AWS take for `credentials`. */
export type AwsCredentialProvider = () => Promise<AwsCredentials>;

/** The kept credentials by the names of profiles. */
export const awsCredentialsInjectionToken =
  getServiceInjectionToken<Promise<ObservableMap<string, RoleCredentials>>>("aws-credentials");

export const persistAwsCredentialsInjectionToken =
  getServiceInjectionToken<Promise<(profileName: string, credentials: RoleCredentials) => void>>(
    "persist-aws-credentials",
  );

export const clearAwsCredentialsInjectionToken =
  getServiceInjectionToken<Promise<(profileName: string) => void>>("clear-aws-credentials");

export const getAwsPersistedCredentialsInjectionToken = getServiceInjectionToken<
  Promise<(profileName: string) => Result<Required<AwsCredentials>, Error>>
>("get-aws-persisted-credentials");

export const renameAwsCredentialsInjectionToken =
  getServiceInjectionToken<
    Promise<
      (names: {
        readonly profileName: string;
        readonly newProfileName: string;
      }) => Result<undefined, string>
    >
  >("rename-aws-credentials");

/** Gets the credentials of a profile for a call to AWS. They may have expired. */
export const getAWSCredentialsInjectionToken =
  getServiceInjectionToken<(profileName: string) => Promise<Result<AwsCredentialProvider, Error>>>(
    "aws-credentials",
  );

/** The options that each client of AWS is made with. The region is the profile's own unless another is given. */
export const getAwsClientOptionsInjectionToken =
  getServiceInjectionToken<
    (
      profileName: string,
      region?: string,
    ) => Promise<{
      readonly credentials: AwsCredentialProvider;
      readonly profile: string;
      readonly region: string;
      readonly requestHandler: object;
    }>
  >("get-aws-client-options");

/** Gets credentials for a profile with those of another, and keeps them. */
export const assumeAwsRoleInjectionToken =
  getServiceInjectionToken<
    (role: {
      readonly profileName: string;
      readonly sourceProfileName: string;
      readonly roleArn: string;
      readonly sessionName: string;
      readonly mfa?: { readonly serialNumber: string; readonly tokenCode: string } | undefined;
    }) => Promise<Result<RoleCredentials, Error>>
  >("assume-aws-role");

export const defaultRoleSessionName = "ostrel-session";
