/*
 * Tests how profiles are added, renamed, removed and given new tokens, from the window's request
 * down to the text of the two AWS files in a temporary home. Most cases compare whole files, so
 * that hand-written comments, order and other profiles are checked along with the change. Two
 * cases run the real AWS program, to see that it reads what was written and that its own writes
 * survive; they are skipped where it isn't installed.
 */
import { readFile, stat } from "node:fs/promises";
import { join } from "node:path";
import { expect, it } from "vitest";
import {
  writeSharedConfigFileInjectionToken,
  writeSharedCredentialsFileInjectionToken,
} from "#clouds/aws/files/main/contracts.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { hasAwsProgram, runAwsProgram } from "#test/clouds/aws-program.ts";
import { substitute } from "#testing/overrides.ts";
import { startWithAws } from "../aws.fixture.ts";
import {
  createIamRoleAwsProfileChannel,
  createIamUserAwsProfileChannel,
  createSsoAwsProfileChannel,
  refreshSessionTokenChannel,
  removeAwsProfileChannel,
  renameAwsProfileChannel,
} from "../contracts.ts";

/**
 * Holds what a careless rewrite would lose: a comment at the top, one behind a section's header,
 * nested settings, and a role whose name contains "=" and "#". The profile "ops" names "work" as
 * its source, for the renaming test.
 */
const config = `# Managed by hand.
[default]
region = eu-north-1

[profile work] # since 2019
region = eu-north-1
s3 =
  max_concurrent_requests = 20

[profile ops]
source_profile = work
role_arn = arn:aws:iam::444455556666:role/a=b#c

[profile old]
region = us-east-1
`;

const credentials = `[default]
aws_access_key_id = AKIADEFAULT
aws_secret_access_key = some/secret+=

[work]
aws_access_key_id = AKIAWORK
aws_secret_access_key = other-secret
`;

/**
 * Starts the application with the given files; one that is left out doesn't exist at first.
 * Requests go through the window, as the pages send them.
 */
const start = async (files: Parameters<typeof startWithAws>[0]) => {
  const { main, window, home, world } = await startWithAws(files);

  return {
    main,
    world,
    home,
    request: window.inject(requestFromChannelInjectionToken),
    read: (name: string) => readFile(join(home, ".aws", name), "utf8"),
  };
};

it("renames a profile in both files, and where others name it", async () => {
  const { request, read } = await start({ config, credentials });

  expect(
    await request(renameAwsProfileChannel, { profileName: "work", newProfileName: "job" }),
  ).toMatchObject({ isOk: true });

  // The slice ends before the blank line's break, so removing it together with one "\n" takes that
  // blank line too. The renamed section is expected at the end of the file, with its comment and
  // nested settings, and "ops" must now name "job" as its source.
  const section = config.slice(config.indexOf("[profile work]"), config.indexOf("\n[profile ops]"));
  expect(await read("config")).toBe(
    `${config.replace(`${section}\n`, "").replace("source_profile = work", "source_profile = job")}\n${section.replace("work", "job")}`,
  );
  expect(await read("credentials")).toBe(credentials.replace("[work]", "[job]"));
});

// One case each for a character that isn't allowed, a name already taken, and a profile that can't
// be renamed.
it.each([
  ["work", "has blank", "Allowed characters"],
  ["work", "ops", 'Profile with name "ops" already exists'],
  ["default", "other", "Profile default does not exist in the config file"],
])(
  "keeps the files as they are rather than rename %s to %s",
  async (profileName, newProfileName, message) => {
    const { request, read } = await start({ config, credentials });

    expect(await request(renameAwsProfileChannel, { profileName, newProfileName })).toMatchObject({
      error: { message: expect.stringContaining(message) },
    });

    expect(await read("config")).toBe(config);
  },
);

it("renames a profile that has nothing but keys, and no other", async () => {
  const { request, read } = await start({ credentials });
  const rename = (profileName: string, newProfileName: string) =>
    request(renameAwsProfileChannel, { profileName, newProfileName });

  // The name "default" is taken in the credentials file alone, which must be enough to refuse it.
  expect(await rename("work", "default")).toMatchObject({ isOk: false });
  expect(await rename("work", "job")).toMatchObject({ isOk: true });
  expect(await read("credentials")).toBe(credentials.replace("[work]", "[job]"));
});

it.each([
  ["beside a config file", "[default]\nregion = eu-north-1\n"],
  ["without a config file", undefined],
])("renames and removes a profile that has nothing but keys, %s", async (_, otherConfig) => {
  // The config key is left out altogether in the second case, so that the application starts
  // without that file.
  const { request, read } = await start({
    credentials,
    ...(otherConfig !== undefined && { config: otherConfig }),
  });
  const rename = (profileName: string, newProfileName: string) =>
    request(renameAwsProfileChannel, { profileName, newProfileName });

  expect(await rename("work", "default")).toMatchObject({ isOk: false });
  expect(await rename("work", "job")).toMatchObject({ isOk: true });
  expect(await read("credentials")).toBe(credentials.replace("[work]", "[job]"));

  expect(await request(removeAwsProfileChannel, "job")).toMatchObject({ isOk: true });
  // Looks for the key's id and not the section's name, so keys left under any name would fail the
  // test.
  expect(await read("credentials")).not.toContain("AKIAWORK");
  expect(await read("credentials")).toContain("AKIADEFAULT");
  // Reading a missing file rejects and becomes undefined. One comparison thus covers both cases:
  // an existing config stays as it was, and a missing one isn't created.
  expect(await read("config").catch(() => undefined)).toBe(otherConfig);
});

// The messages show the order of writing: the config file first, then the credentials. If the
// first write fails nothing has changed; if the second fails, only the config has.
it.each([
  ["config", writeSharedConfigFileInjectionToken, "Nothing has changed"],
  ["credentials", writeSharedCredentialsFileInjectionToken, 'Only "config" has changed'],
])("removes no keys where %s can't be written", async (unwritable, token, message) => {
  const { request, read, main } = await start({ config, credentials });
  // The writer answers with an error result instead of throwing, and is replaced in the main
  // process, where the files are written.
  substitute(main, token, async () => result.error(new Error("Permission denied")));

  expect(await request(removeAwsProfileChannel, "work")).toMatchObject({
    error: { message: expect.stringContaining(`Permission denied. ${message}`) },
  });

  expect(await read("credentials")).toBe(credentials);
  // The section is still there only where the config file itself couldn't be written.
  expect((await read("config")).includes("[profile work]")).toBe(unwritable === "config");
});

it.skipIf(!hasAwsProgram)(
  "loses no change of many at once, as the tool of AWS reads them",
  async () => {
    const { request, read, home } = await start({ config, credentials });
    const add = (number: number) =>
      request(createSsoAwsProfileChannel, {
        profileName: `Admin-${number}`,
        ssoRegion: "eu-north-1",
        startUrl: "https://company.awsapps.com/start#/",
        ssoAccountId: String(number),
        ssoRoleName: "Admin",
      });

    // Ten changes to the same files at once. If each read the file before the others had written,
    // the last write would undo the rest, and some checks below would fail.
    await Promise.all([
      ...Array.from({ length: 8 }, (_, index) => add(index)),
      request(removeAwsProfileChannel, "old"),
      request(renameAwsProfileChannel, { profileName: "ops", newProfileName: "operations" }),
    ]);

    // The program fails for a profile or key that isn't there, which becomes "" here, so the
    // removed "old" can be checked like the others.
    const get = (profileName: string, key: string) =>
      runAwsProgram(home, "configure", "get", key, "--profile", profileName)
        .then((value) => value.trim())
        .catch(() => "");
    // The same numbers serve as name and account: "Admin-3" must have the account "3", so mixed-up
    // sections would show as well.
    const numbers = Array.from({ length: 8 }, (_, index) => String(index));
    expect(
      await Promise.all(numbers.map((number) => get(`Admin-${number}`, "sso_account_id"))),
    ).toEqual(numbers);
    expect(await get("work", "region")).toBe("eu-north-1");
    expect(await get("operations", "source_profile")).toBe("work");
    expect(await get("old", "region")).toBe("");
    // Read from the file's text, to see that "=" and "#" in the role's name were neither cut off
    // nor escaped.
    expect(await read("config")).toContain("role_arn = arn:aws:iam::444455556666:role/a=b#c\n");
  },
);

it.skipIf(!hasAwsProgram)(
  "keeps what the tool of AWS writes while a role is being asked for, and changes other profiles",
  async () => {
    const { request, read, home, world } = await start({ config, credentials });
    const configure = (name: string) =>
      runAwsProgram(home, "configure", "set", "region", "eu-west-1", "--profile", name);
    // Runs while the request for the role awaits its answer: the program adds a profile, and the
    // application removes another. That removal would never end if adding a role blocked other
    // changes while it waits.
    world.beforeAnswer = async () => {
      await configure("meanwhile");
      await request(removeAwsProfileChannel, "old");
    };
    const addRole = () =>
      request(createIamRoleAwsProfileChannel, { profileName: "work", roleArn: "arn:some:role" });

    expect(await addRole()).toMatchObject({ isOk: true });
    expect(await read("config")).toMatch(/\[profile meanwhile\]\nregion = eu-west-1\n/);
    expect(await read("config")).not.toContain("[profile old]");

    // Frees the name again, so that the second attempt can only meet the profile which the program
    // makes during the wait. The name must therefore be checked once more after the answer.
    await request(removeAwsProfileChannel, "assume-role-for-work");
    world.beforeAnswer = () => configure("assume-role-for-work");
    expect(await addRole()).toMatchObject({
      error: { message: expect.stringContaining("already exists") },
    });
  },
);

it("makes the files for the first profile, for the user alone", async () => {
  const { request, home, read } = await start({});

  expect(
    await request(createIamUserAwsProfileChannel, {
      accessKeyId: "AKIANEW",
      secretAccessKey: "new-secret",
    }),
  ).toEqual({ isOk: true, value: { profileName: "anna-111122223333" } });

  // The mask strips the file's type from the mode; 0o600 leaves reading and writing to the owner
  // and nothing to others.
  expect((await stat(join(home, ".aws/credentials"))).mode & 0o777).toBe(0o600);
  // No new keys are given, so the two existing lines must stay and only the token be added after
  // them.
  await request(refreshSessionTokenChannel, {
    profileName: "anna-111122223333",
    sessionToken: "new-session",
  });
  expect(await read("credentials")).toBe(
    "[anna-111122223333]\naws_access_key_id = AKIANEW\naws_secret_access_key = new-secret\naws_session_token = new-session\n",
  );
});

it("adds a role once AWS has let the user assume it", async () => {
  const { request, read } = await start({ config, credentials });
  const addRole = (tokenCode: string, sessionName: string) =>
    request(createIamRoleAwsProfileChannel, {
      profileName: "work",
      roleArn: "arn:aws:iam::444455556666:role/ops",
      sessionName,
      mfa: { serialNumber: "arn:aws:iam::111122223333:mfa/anna", tokenCode },
    });

  expect(await addRole("000000", "anna")).toMatchObject({
    error: { kind: "mfa", failure: { kind: "wrong-code" } },
  });
  // A line break in the session's name would begin a section of its own in the config file, so it
  // is refused even with the right code.
  expect(await addRole("123456", "anna\n[default]")).toMatchObject({ isOk: false });
  // Checked after both refusals: nothing may be written before AWS has accepted the role.
  expect(await read("config")).toBe(config);

  expect(await addRole("123456", "anna")).toMatchObject({
    value: { profileName: "assume-role-for-work" },
  });
  // The new section follows the old text unchanged, after one blank line, and holds the source
  // profile and the MFA device but not the one-time code.
  expect(await read("config")).toBe(`${config}
[profile assume-role-for-work]
source_profile = work
role_arn = arn:aws:iam::444455556666:role/ops
role_session_name = anna
mfa_serial = arn:aws:iam::111122223333:mfa/anna
`);
});
