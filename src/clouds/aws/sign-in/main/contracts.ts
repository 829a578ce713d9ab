import type { MfaFailure } from "#clouds/aws/contracts.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";

// Profiles that get their credentials by a sign-in with AWS IAM Identity Center

/** All that it takes to sign in for a profile. */
type AwsSsoProfile = {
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

/** Drops the sign-ins that no profile of the user's files needs any more. */
export const forgetUnusedSignInsInjectionToken = getServiceInjectionToken<() => Promise<void>>(
  "forget-unused-aws-sign-ins",
);

/** Someone has to read the code of a device before the role of a profile can be assumed. */
export class MfaRequiredError extends Error {
  override readonly name = "MfaRequiredError";

  constructor(profileName: string) {
    super(`The profile ${profileName} needs the code of its MFA device`);
  }
}

/**
 * Gets new credentials for a profile: by an earlier sign-in, as long as that holds, or by assuming its role,
 * which may take the code of a device.
 */
export const renewAwsCredentialsInjectionToken =
  getServiceInjectionToken<
    (profileName: string, tokenCode?: string) => Promise<Result<undefined, Error>>
  >("renew-aws-credentials");

/** Tells why a role could not be assumed with a code. */
export const toMfaFailure = ({ message }: Error): MfaFailure => {
  if (/MultiFactorAuthentication|tokenCode/.test(message)) {
    return {
      kind: "wrong-code",
      message: "AWS didn't accept the code. Each one works once: wait for the next.",
    };
  }

  return /expired|not found|sign in again/i.test(message)
    ? { kind: "sign-in-needed", message: "Sign in to the source profile first." }
    : { kind: "refused", message };
};
