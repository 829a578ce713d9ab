/*
 * Decides where the credentials of a profile come from: its own keys, the AWS library's reading of
 * the files, or what the application keeps after a sign-in or an assumed role. The client options
 * wrap this decision in a function, so that it is made when a client asks for credentials and not
 * when the client is made.
 */
import {
  getKeysOfProfile,
  isAssumeRoleProfile,
  isSSOProfile,
  loadAwsSharedConfigFilesInjectionToken,
} from "#clouds/aws/files/main/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { result } from "#core/utilities/results/result.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { configuredProxyAgentInjectionToken } from "#settings/proxies/main/contracts.ts";
import {
  getAWSCredentialsInjectionToken,
  getAwsClientOptionsInjectionToken,
  getAwsPersistedCredentialsInjectionToken,
} from "./contracts.ts";

export const getCredentialsFromConfigIniFileInjectable = make(
  "get-credentials-from-config-ini-file",
  () => (profileName: string) => async () => {
    const { fromIni } = await import("@aws-sdk/credential-provider-ini");

    return fromIni({ profile: profileName, ignoreCache: true })();
  },
);

export const getAWSCredentialsInjectable = getInjectable({
  id: "get-aws-credentials",
  injectionToken: getAWSCredentialsInjectionToken,
  instantiate: (di) => async (profileName: string) => {
    const files = await di.inject(loadAwsSharedConfigFilesInjectionToken)();

    if (!files.isOk) {
      return files;
    }

    // Both checks follow the chain of source profiles, so a profile also counts when only its
    // source signs in.
    if (!isSSOProfile(profileName, files.value) && !isAssumeRoleProfile(profileName, files.value)) {
      const keys = getKeysOfProfile(profileName, files.value);

      // Plain keys are used as they are. A profile with a role but no source profile, or without
      // keys, is left to the library, which knows further ways to get credentials.
      return result.ok(
        keys && !files.value.configFile[profileName]?.role_arn
          ? async () => keys
          : di.inject(getCredentialsFromConfigIniFileInjectable)(profileName),
      );
    }

    const getKept = await di.inject(getAwsPersistedCredentialsInjectionToken);

    // The provider holds what was kept at this moment, and doesn't check whether it has expired.
    return result.map(getKept(profileName), (kept) => async () => kept);
  },
});

export const getAwsClientOptionsInjectable = provide(
  getAwsClientOptionsInjectionToken,
  (di) => async (profileName, region) => {
    const files = await di.inject(loadAwsSharedConfigFilesInjectionToken)();
    const agent = di.inject(configuredProxyAgentInjectionToken);
    // Unreadable files cost only the region here. Their error shows once credentials are asked
    // for.
    const own = files.isOk ? files.value.configFile[profileName] : undefined;

    return {
      // Looks the profile up again on each call, so credentials kept after the client was made can
      // still be found. An error result has to be thrown here, as a provider can only reject.
      credentials: async () => {
        const provide = unwrapResult(await di.inject(getAWSCredentialsInjectionToken)(profileName));

        return provide();
      },
      profile: profileName,
      region: region ?? own?.region ?? "us-east-1",
      requestHandler: { httpAgent: agent, httpsAgent: agent, connectionTimeout: 10_000 },
    };
  },
);
