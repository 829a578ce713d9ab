/*
 * Answers the requests about signing in with AWS IAM Identity Center: starting, awaiting and
 * cancelling a sign-in, and fetching the accounts, roles and credentials that it opens up. The
 * handlers share the one current sign-in that signInInjectable holds, so a request that waits has
 * to come after one that began a sign-in, and fails otherwise. For a profile of the user's files,
 * the kept credentials path is tried before the browser is involved. For a portal without a
 * profile, the caller gets the access token and passes it back with its later requests.
 */
import {
  type AwsSsoAccount,
  cancelVerificationChannel,
  listAwsSsoRolesChannel,
  obtainAndPersistRoleCredentialsChannel,
  requestAwsProfileActivationChannel,
  requestTemporaryAwsProfileActivationChannel,
  waitForAccountsChannel,
  waitForGetRoleCredentialsChannel,
} from "#clouds/aws/contracts.ts";
import { make } from "#core/container/injectable.ts";
import {
  getMessageChannelListenerInjectable,
  getRequestChannelListenerInjectable,
} from "#core/messaging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { withTryForFormalError } from "#core/utilities/results/try-for-result.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import {
  renewAwsCredentialsInjectionToken,
  resolveAwsSsoProfileInjectionToken,
} from "./contracts.ts";
import { getSsoClientOptionsInjectable, obtainRoleCredentialsInjectable } from "./kept-sign-ins.ts";
import { signInInjectable } from "./sign-in.ts";

/**
 * Wraps the work of a request so that whatever it throws, the errors of unwrapResult included,
 * reaches the caller as a failed result with a readable text.
 */
const withErrorText = <Arguments extends readonly unknown[], Value>(
  work: (...args: Arguments) => Promise<Value>,
) => withTryForFormalError(work, formatUnknownError);

/** The accounts that a user may use who has signed in. */
export const listAccountsInjectable = make(
  "list-aws-sso-accounts",
  (di) =>
    async (accessToken: string, ssoRegion: string): Promise<readonly AwsSsoAccount[]> => {
      const { paginateListAccounts, SSOClient } = await import("@aws-sdk/client-sso");
      const client = new SSOClient(di.inject(getSsoClientOptionsInjectable)(ssoRegion));
      // The accounts come page by page. Each page becomes one list, an empty one where it has no
      // accounts, and flat() joins them: [[a, b], [], [c]] becomes [a, b, c].
      const accounts = await Array.fromAsync(
        paginateListAccounts({ client }, { accessToken }),
        ({ accountList = [] }) => accountList,
      );

      // An account without a name goes by its id, since the default of accountName reads the
      // accountId destructured before it.
      return accounts.flat().map(({ accountId = "", accountName = accountId }) => ({
        accountId,
        accountName,
      }));
    },
);

/** Some users have hundreds of accounts, so only the roles of the one that he chooses are asked for. */
export const listRolesAnswer = getRequestChannelListenerInjectable({
  channel: listAwsSsoRolesChannel,
  getHandler: (di) =>
    withErrorText(async ({ accessToken, ssoRegion, accountId }) => {
      const { paginateListAccountRoles, SSOClient } = await import("@aws-sdk/client-sso");
      const client = new SSOClient(di.inject(getSsoClientOptionsInjectable)(ssoRegion));
      const roles = await Array.fromAsync(
        paginateListAccountRoles({ client }, { accessToken, accountId }),
        ({ roleList = [] }) => roleList.map(({ roleName = "" }) => roleName),
      );

      return roles.flat();
    }),
});

export const requestProfileActivationAnswer = getRequestChannelListenerInjectable({
  channel: requestAwsProfileActivationChannel,
  getHandler: (di) =>
    withErrorText(async (profileName) => {
      const renewed = await di.inject(renewAwsCredentialsInjectionToken)(profileName);

      // undefined tells the caller that the renewal was enough and there is nothing to confirm.
      // After any failed renewal a sign-in begins instead, and its address and code are the
      // answer. A profile that can't be resolved to a portal fails here, before a sign-in begins.
      return renewed.isOk
        ? undefined
        : di
            .inject(signInInjectable)
            .begin(unwrapResult(await di.inject(resolveAwsSsoProfileInjectionToken)(profileName)));
    }),
});

export const waitForRoleCredentialsAnswer = getRequestChannelListenerInjectable({
  channel: waitForGetRoleCredentialsChannel,
  getHandler: (di) =>
    withErrorText(async (profileName) => {
      // The token is kept before wait() resolves, so the renewal that follows can find it by the
      // address of the portal.
      await di.inject(signInInjectable).wait();

      return unwrapResult(await di.inject(renewAwsCredentialsInjectionToken)(profileName));
    }),
});

export const requestTemporaryActivationAnswer = getRequestChannelListenerInjectable({
  channel: requestTemporaryAwsProfileActivationChannel,
  // begin is a closure that doesn't use "this", so it can be handed over without its object.
  getHandler: (di) => withErrorText(di.inject(signInInjectable).begin),
});

export const waitForAccountsAnswer = getRequestChannelListenerInjectable({
  channel: waitForAccountsChannel,
  getHandler: (di) =>
    withErrorText(async () => {
      // The token goes back along with the accounts because the requests for roles and credentials
      // need it.
      const { accessToken, ssoRegion } = await di.inject(signInInjectable).wait();

      return {
        accessToken,
        accounts: await di.inject(listAccountsInjectable)(accessToken, ssoRegion),
      };
    }),
});

export const cancelVerificationListener = getMessageChannelListenerInjectable({
  id: "cancel-aws-sso-sign-in",
  channel: cancelVerificationChannel,
  getHandler: (di) => di.inject(signInInjectable).cancel,
});

export const obtainRoleCredentialsAnswer = getRequestChannelListenerInjectable({
  channel: obtainAndPersistRoleCredentialsChannel,
  getHandler: (di) =>
    withErrorText(async (request) => {
      await di.inject(obtainRoleCredentialsInjectable)(request);

      return undefined;
    }),
});
