import { getAwsClientOptionsInjectionToken } from "#clouds/aws/credentials/main/contracts.ts";
import { loadAwsSharedConfigFilesInjectionToken } from "#clouds/aws/files/main/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { getHostname, hostOfEcr } from "./registry-detector.ts";

/**
 * The token that the registries of AWS take for a login, by the profile of the user that is for the registry's account.
 */
export const getEcrTokenInjectable = make("get-ecr-token", (di) => {
  const loadFiles = di.inject(loadAwsSharedConfigFilesInjectionToken);
  const getClientOptions = di.inject(getAwsClientOptionsInjectionToken);

  /** Accounts let others in as well, so without a profile of its own the user's usual one may do. */
  const findProfile = async (account: string): Promise<string | undefined> => {
    const files = await loadFiles();

    if (!files.isOk) {
      return undefined;
    }

    const { configFile, credentialsFile } = files.value;
    const names = [
      ...new Set([...Object.keys(configFile), ...Object.keys(credentialsFile)]),
    ].filter((name) => !/^(?:sso-session|services)\./.test(name));
    const isOfAccount = (name: string) => {
      const { sso_account_id: id, role_arn: role } = configFile[name] ?? {};

      return id === account || role?.split(":")[4] === account;
    };

    return names.find(isOfAccount) ?? names.find((name) => name === "default") ?? names[0];
  };

  return async (address: string): Promise<string | undefined> => {
    const { account = "", region = "" } = hostOfEcr.exec(getHostname(address))?.groups ?? {};
    const profile = await findProfile(account);

    if (!profile) {
      return undefined;
    }

    const { ECRClient, GetAuthorizationTokenCommand } = await import("@aws-sdk/client-ecr");
    const client = new ECRClient(await getClientOptions(profile, region));
    const { authorizationData } = await client.send(new GetAuthorizationTokenCommand({}));

    return authorizationData?.[0]?.authorizationToken;
  };
});
