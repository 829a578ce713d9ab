/*
 * Keeps the access tokens of earlier sign-ins and trades them for the credentials of roles. A
 * finished sign-in is stored under the start address of its portal; later a profile is resolved to
 * that address, the token is looked up, and the credentials that AWS returns for the role are
 * persisted under the name of the profile. Sign-ins whose portal no profile names can be dropped.
 * The stored map is shared by all of these steps, and each awaits its promise() before touching
 * it.
 */
import { observable, runInAction } from "mobx";
import { persistAwsCredentialsInjectionToken } from "#clouds/aws/credentials/main/contracts.ts";
import { loadAwsSharedConfigFilesInjectionToken } from "#clouds/aws/files/main/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { configuredProxyAgentInjectionToken } from "#settings/proxies/main/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  forgetUnusedSignInsInjectionToken,
  resolveAwsSsoProfileInjectionToken,
} from "./contracts.ts";

/**
 * The map that holds these is shallow, so MobX doesn't notice changes within one: a renewed
 * sign-in has to be set as a new object.
 */
type SignIn = {
  readonly accessToken: string;
  /** In milliseconds since the epoch. */
  readonly expiration: number;
};

/** One sign-in serves all profiles of a portal, by whose address it is kept. */
export const keptSignInsInjectable = make("kept-aws-sign-ins", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["aws-credentials", "sign-ins"],
    observable.map<string, SignIn>([], { deep: false }),
    isObject,
  ),
);

export const keepSignInInjectable = make(
  "keep-aws-sign-in",
  (di) => async (startUrl: string, signIn: SignIn) => {
    const kept = await di.inject(keptSignInsInjectable).promise();
    // The address is the key exactly as given, so the same portal written with and without a final
    // slash counts as two. A new sign-in replaces the earlier one of its portal.
    runInAction(() => kept.set(startUrl, signIn));
  },
);

export const forgetUnusedSignInsInjectable = provide(
  forgetUnusedSignInsInjectionToken,
  (di) => async () => {
    const files = await di.inject(loadAwsSharedConfigFilesInjectionToken)();

    // Without the files nobody can tell which sign-ins are needed, so all are kept.
    if (!files.isOk) {
      return;
    }

    const { configFile } = files.value;
    // A profile with the sso_session "corp" needs the address in the section "sso-session.corp".
    // One without a session looks for "sso-session.undefined", finds nothing as a rule, and falls
    // back to its own sso_start_url. Profiles without any portal add undefined, which matches no
    // key.
    const needed = new Set(
      Object.entries(configFile).map(([name, settings]) =>
        // A portal may stay in the file when all profiles that name it are gone.
        name.startsWith("sso-session.")
          ? undefined
          : (configFile[`sso-session.${settings?.sso_session}`] ?? settings)?.sso_start_url,
      ),
    );
    const signIns = await di.inject(keptSignInsInjectable).promise();

    runInAction(() => {
      // Goes over a copy of the keys, so that deleting doesn't interfere with the iteration.
      for (const startUrl of [...signIns.keys()]) {
        if (!needed.has(startUrl)) {
          signIns.delete(startUrl);
        }
      }
    });
  },
);

export const getSsoClientOptionsInjectable = make(
  "get-aws-sso-client-options",
  (di) => (region: string) => {
    // The agent is injected anew for each client, and serves both protocols.
    const agent = di.inject(configuredProxyAgentInjectionToken);

    return { region, requestHandler: { httpAgent: agent, httpsAgent: agent } };
  },
);

/** Gets the credentials of a role for a profile, and keeps them. */
export const obtainRoleCredentialsInjectable = make(
  "obtain-aws-role-credentials",
  (di) =>
    async ({
      profileName,
      roleName,
      ssoRegion,
      accessToken,
      accountId,
    }: {
      readonly profileName: string;
      readonly roleName: string;
      readonly ssoRegion: string;
      readonly accessToken: string;
      readonly accountId: string;
    }): Promise<void> => {
      const { GetRoleCredentialsCommand, SSOClient } = await import("@aws-sdk/client-sso");
      const client = new SSOClient(di.inject(getSsoClientOptionsInjectable)(ssoRegion));
      const { roleCredentials } = await client.send(
        new GetRoleCredentialsCommand({ accessToken, accountId, roleName }),
      );

      const persist = await di.inject(persistAwsCredentialsInjectionToken);
      persist(profileName, {
        accessKeyId: roleCredentials?.accessKeyId ?? "",
        secretAccessKey: roleCredentials?.secretAccessKey ?? "",
        sessionToken: roleCredentials?.sessionToken ?? "",
        expiration: roleCredentials?.expiration ?? 0,
      });
    },
);

/** Gets credentials for a profile by a sign-in that still holds. */
export const useKeptSignInInjectable = make(
  "use-kept-aws-sign-in",
  (di) =>
    async (profileName: string): Promise<void> => {
      const profile = unwrapResult(
        await di.inject(resolveAwsSsoProfileInjectionToken)(profileName),
      );
      const signIns = await di.inject(keptSignInsInjectable).promise();
      const signIn = signIns.get(profile.startUrl);

      // A sign-in no longer counts from the very millisecond of its expiration.
      if (!signIn || signIn.expiration <= Date.now()) {
        // toMfaFailure looks for the words "sign in again" in the message to tell the user to sign
        // in first, so the two have to change together.
        throw new Error("Sign in again");
      }

      await di.inject(obtainRoleCredentialsInjectable)({
        ...profile,
        accessToken: signIn.accessToken,
      });
    },
);
