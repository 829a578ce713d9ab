/*
 * Works out which portal, account and role a profile signs in with, from the shared config files
 * of AWS. The settings of the profile are first merged with those of its source profiles, then the
 * portal is taken from the SSO session that they name or from the settings themselves. Each
 * missing part ends in a failed result with its own message instead of an exception.
 */
import {
  type AwsSettings,
  type AwsSharedFiles,
  loadAwsSharedConfigFilesInjectionToken,
} from "#clouds/aws/files/main/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { type Log, logDebugInjectionToken } from "#core/logging/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { resolveAwsSsoProfileInjectionToken } from "./contracts.ts";

/** The settings of a profile, and below them those of the profile that it takes its credentials from. */
const getProfileWithSourceProfile = (
  name: string,
  configFile: AwsSharedFiles["configFile"],
  logDebug: Log,
  visited: ReadonlySet<string> = new Set(),
): AwsSettings | undefined => {
  const settings = configFile[name];

  // Ends the recursion where profiles name each other. With a → b → a, the second visit to a gives
  // its own settings without following its source again.
  if (visited.has(name)) {
    logDebug(
      `Circular reference detected in AWS profiles involving: ${name}, using current configuration`,
    );

    return settings;
  }

  // The own settings are spread last, so they win over those of the source. A source that isn't in
  // the file adds nothing.
  return settings?.source_profile
    ? {
        ...getProfileWithSourceProfile(
          settings.source_profile,
          configFile,
          logDebug,
          new Set([...visited, name]),
        ),
        ...settings,
      }
    : settings;
};

export const resolveAwsSsoProfileInjectable = provide(
  resolveAwsSsoProfileInjectionToken,
  (di) => async (profileName) => {
    const logDebug = di.inject(logDebugInjectionToken);
    const fail = (message: string) => result.error(new Error(message));
    const files = await di.inject(loadAwsSharedConfigFilesInjectionToken)();

    if (!files.isOk) {
      logDebug("Failed to load AWS shared config files:", files.error);

      return fail("Failed to load AWS shared config files");
    }

    const { configFile } = files.value;
    const settings = getProfileWithSourceProfile(profileName, configFile, logDebug);

    if (!settings) {
      return fail(`Profile ${profileName} not found in config file`);
    }

    // A session that is named but has no section also gives undefined, so the settings of the
    // profile are used then.
    const session = settings.sso_session
      ? configFile[`sso-session.${settings.sso_session}`]
      : undefined;
    // Address and region come from the same place: a session without a region isn't completed from
    // the profile.
    const { sso_start_url: startUrl, sso_region: ssoRegion } = session ?? settings;

    if (!startUrl || !ssoRegion) {
      const complaint = session
        ? `Incomplete SSO session configuration for ${settings.sso_session}`
        : `SSO session configuration not found for ${profileName}`;

      return fail(`${complaint}, startUrl ${startUrl}, region ${ssoRegion}`);
    }

    const { region: awsRegion, sso_account_id: accountId, sso_role_name: roleName } = settings;

    // Account and role come from the merged settings, not from the session, so a source profile
    // can supply them.
    return accountId && roleName
      ? result.ok({ profileName, awsRegion, startUrl, ssoRegion, accountId, roleName })
      : fail(`Incomplete SSO profile configuration for ${profileName}`);
  },
);
