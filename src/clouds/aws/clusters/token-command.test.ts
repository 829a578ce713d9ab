/*
 * Runs the token command against a simulated AWS and checks which session each token was signed
 * with. The numbers of the sessions show whether credentials were reused or issued anew. The tests
 * cover a plain role, a role that needs a device's code, and a sign-in through a portal, including
 * what is stored on disk and when a sign-in is dropped.
 */
import { execFile } from "node:child_process";
import { join } from "node:path";
import { promisify } from "node:util";
import { observable, runInAction } from "mobx";
import { expect, it, vi } from "vitest";
import {
  assumeAwsRoleWithMfaChannel,
  credentialsExpiredChannel,
  removeAwsProfileChannel,
  requestAwsProfileActivationChannel,
  waitForGetRoleCredentialsChannel,
} from "#clouds/aws/contracts.ts";
import { awsCredentialsInjectionToken } from "#clouds/aws/credentials/main/contracts.ts";
import type { Container } from "#core/container/di.ts";
import {
  enlistMessageChannelListenerInjectionToken,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  getPersistedInjectionToken,
  untilPersistedInjectionToken,
} from "#storage/persisted-state/contracts.ts";
import { runTokenCommand } from "#test/clouds/run-token-command.ts";
import { startWithAws } from "../aws.fixture.ts";
import { eksTokenCommand } from "./main/token-command.ts";

/**
 * The profiles build on each other: ops is assumed with the keys of work, and secure with the
 * credentials of ops plus a code. admin stands apart and gets its role through the sign-in of the
 * company session.
 */
const config = `[profile work]
aws_access_key_id = AKIAWORK
aws_secret_access_key = some-secret

[profile ops]
source_profile = work
role_arn = arn:aws:iam::444455556666:role/ops

[profile secure]
source_profile = ops
role_arn = arn:aws:iam::444455556666:role/secure
mfa_serial = arn:aws:iam::111122223333:mfa/anna

[sso-session company]
sso_start_url = https://company.awsapps.com/start
sso_region = eu-north-1

[profile admin]
sso_session = company
sso_account_id = 111122223333
sso_role_name = Admin
`;

/**
 * Gives the error text in place of the session if there is one, so a test can match either of
 * them.
 */
const getToken = async (main: Container, profileName: string) => {
  const command = main.inject(eksTokenCommand.configuration);
  const { output, errors } = await runTokenCommand(command, "blue", "eu-north-1", profileName);

  return errors || readSession(JSON.parse(output).status.token);
};

const readSession = (token: string) =>
  new URL(Buffer.from(token.replace("k8s-aws-v1.", ""), "base64url").toString()).searchParams.get(
    "X-Amz-Security-Token",
  );

/** Lets the temporary credentials of a profile expire, also for AWS. */
const expire = async (main: Container, sessions: Set<string>, profileName: string) => {
  const kept = await main.inject(awsCredentialsInjectionToken);
  const credentials = kept.get(profileName);
  // The simulated AWS has to forget the session as well, or it would still accept the old
  // credentials.
  sessions.delete(credentials?.sessionToken ?? "");
  // An expiration of 0 lies in the past for every check against the clock. The entry is replaced
  // by a copy, so observers of the map notice.
  runInAction(() => credentials && kept.set(profileName, { ...credentials, expiration: 0 }));
};

it("renews the credentials of a role by itself", async () => {
  const { main, world, logged } = await startWithAws({ config });

  // Lasting keys have no session token, so the signed URL lacks that parameter.
  expect(await getToken(main, "work")).toBeNull();
  expect(await getToken(main, "ops")).toBe("session-1");
  await expire(main, world.sessions, "ops");
  expect(await getToken(main, "ops")).toBe("session-2");

  // Neither the key of the user nor anything of the two sessions may show up in the log.
  expect(logged.join()).not.toMatch(/some-secret|secret-of-session|session-\d/);
});

it("asks for the code of a device once, for all who wait", async () => {
  const { main, window } = await startWithAws({ config });
  const notify = vi.fn();
  // Listens before the tokens are requested, so the message can't be missed.
  window.inject(enlistMessageChannelListenerInjectionToken)({
    channel: credentialsExpiredChannel,
    handler: notify,
  });
  const enterCode = (tokenCode: string) =>
    window.inject(requestFromChannelInjectionToken)(assumeAwsRoleWithMfaChannel, {
      profileName: "secure",
      tokenCode,
    });

  // Not awaited yet: both commands hang until the code is entered further down.
  const tokens = Promise.all([getToken(main, "secure"), getToken(main, "secure")]);
  await expect
    .poll(() => notify.mock.calls)
    .toContainEqual([{ profileName: "secure", phase: "code-needed" }]);

  // A wrong code must not end the waiting of the two commands.
  expect(await enterCode("000000")).toMatchObject({ isOk: false, error: { kind: "wrong-code" } });
  expect(await enterCode("123456")).toMatchObject({ isOk: true });
  const [first, second] = await tokens;
  // Any number will do, since the role in between may take a session of its own.
  expect(first).toMatch(/^session-\d$/);
  // The same session for both shows that one code has served them together.
  expect(second).toBe(first);
});

it("needs one sign-in for as long as that holds, and keeps it no longer than a profile needs it", async () => {
  const { main, window, world, home } = await startWithAws({ config });
  const request = window.inject(requestFromChannelInjectionToken);
  expect(await getToken(main, "admin")).toContain("sign in again");

  expect(await request(requestAwsProfileActivationChannel, "admin")).toMatchObject({
    value: { userCode: "ABCD-EFGH" },
  });
  // The wait starts before the sign-in is confirmed, and ends only through the flag that is set
  // next.
  const signedIn = request(waitForGetRoleCredentialsChannel, "admin");
  world.isSignInConfirmed = true;
  expect(await signedIn).toMatchObject({ isOk: true });

  expect(await getToken(main, "admin")).toBe("session-1");
  await expire(main, world.sessions, "admin");
  // A second session without another confirmation: the sign-in still holds and is enough to renew
  // the role's credentials.
  expect(await getToken(main, "admin")).toBe("session-2");

  // Waits for pending writes, or the search below could look at files that are not complete.
  await main.inject(untilPersistedInjectionToken)();
  // An empty pattern matches every line, so this gives all stored content with the file names. The
  // first check shows that credentials were stored at all, the second that none of them can be
  // read as plain text.
  const kept = await promisify(execFile)("grep", ["-r", "", join(home, "user-data")]);
  expect(kept.stdout).toContain("aws-credentials");
  expect(kept.stdout).not.toMatch(/secret-of-session|session-\d|sign-in-\d/);

  // Now the sign-in itself is gone for the simulated AWS, so expired credentials can't be renewed
  // without the user.
  world.signIns.clear();
  await expire(main, world.sessions, "admin");
  expect(await getToken(main, "admin")).toContain("sign in again");

  const signIns = await main
    .inject(getPersistedInjectionToken)(
      ["aws-credentials", "sign-ins"],
      observable.map([], { deep: false }),
    )
    .promise();
  // ops doesn't use the sign-in, so removing it leaves the entry. Once admin is removed, no
  // profile needs it, and it goes too.
  await request(removeAwsProfileChannel, "ops");
  expect(signIns.size).toBe(1);
  await request(removeAwsProfileChannel, "admin");
  expect(signIns.size).toBe(0);
});
