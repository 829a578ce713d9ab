import { type AwsProfilePhase, awsProfilePhases } from "#clouds/aws/contracts.ts";
import {
  type AwsSharedFiles,
  isAssumeRoleProfile,
  isSSOProfile,
} from "#clouds/aws/files/main/contracts.ts";

/** The phase of a profile whose credentials have expired and can't be renewed: it says what the user has to do. */
export const getPhaseOfExpired = (profileName: string, files: AwsSharedFiles): AwsProfilePhase => {
  if (isSSOProfile(profileName, files)) {
    return awsProfilePhases.signInNeeded;
  }

  return isAssumeRoleProfile(profileName, files)
    ? awsProfilePhases.failed
    : awsProfilePhases.keysNeeded;
};
