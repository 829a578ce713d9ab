import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";

// Profiles that get their credentials by a sign-in with AWS IAM Identity Center

/** All that it takes to sign in for a profile. */
export type AwsSsoProfile = {
  readonly profileName: string;
  readonly awsRegion: string | undefined;
  readonly startUrl: string;
  readonly ssoRegion: string;
  readonly accountId: string;
  readonly roleName: string;
};

export const resolveAwsSsoProfileInjectionToken =
  getServiceInjectionToken<(profileName: string) => Promise<Result<AwsSsoProfile, Error>>>(
    "resolve-aws-sso-profile",
  );

/** Gets new credentials for a profile by an earlier sign-in, as long as that holds. */
export const renewAwsSsoCredentialsInjectionToken = getServiceInjectionToken<
  (profileName: string) => Promise<Result<undefined, Error>>
>("renew-aws-sso-credentials");
