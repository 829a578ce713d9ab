/*
 * Holds the tokens of createEksToken against those of the AWS command-line tool for the same keys,
 * region and cluster. The tool goes first, in a temporary home folder, and the clock is then set
 * to the moment it signed, because the signature depends on the time. Without the tool the cases
 * are skipped.
 */
import { mkdir, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { afterEach, expect, it, vi } from "vitest";
import { hasAwsProgram, runAwsProgram } from "#test/clouds/aws-program.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { createEksToken } from "./eks-token.ts";

const readAddress = (token: string) =>
  new URL(Buffer.from(token.replace("k8s-aws-v1.", ""), "base64url").toString());

/**
 * The parameter has no dashes or colons, so they are put in to give Date a form it can parse.
 */
const readDate = (token: string) =>
  new Date(
    (readAddress(token).searchParams.get("X-Amz-Date") ?? "").replace(
      /(....)(..)(..)T(..)(..)(..)Z/,
      "$1-$2-$3T$4:$5:$6Z",
    ),
  );

/**
 * As an object, the parameters are compared whatever their order in the address.
 */
const describe = (token: string) => {
  const { origin, searchParams } = readAddress(token);

  return { origin, parameters: Object.fromEntries(searchParams) };
};

afterEach(() => {
  vi.useRealTimers();
});

it.skipIf(!hasAwsProgram).each([
  { region: "eu-north-1", sessionToken: "" },
  { region: "cn-north-1", sessionToken: "some/session+token==" },
])(
  "a token is that of the command-line tool of AWS in $region",
  async ({ region, sessionToken }) => {
    const home = await createTemporaryFolder();
    await mkdir(join(home, ".aws"));
    await writeFile(
      join(home, ".aws/credentials"),
      `[work]\naws_access_key_id = AKIDEXAMPLE\naws_secret_access_key = some/secret+key\n${sessionToken && `aws_session_token = ${sessionToken}\n`}`,
    );

    const output = await runAwsProgram(
      home,
      ...["eks", "get-token", "--cluster-name", "blue cluster"],
      ...["--region", region, "--profile", "work"],
    );
    const { token } = JSON.parse(output).status;
    // Only Date is faked, so timers that the signing may wait for still run.
    vi.useFakeTimers({ now: readDate(token), toFake: ["Date"] });

    const ours = await createEksToken({
      credentials: async () => ({
        accessKeyId: "AKIDEXAMPLE",
        secretAccessKey: "some/secret+key",
        ...(sessionToken && { sessionToken }),
      }),
      region,
      clusterName: "blue cluster",
      // What the tool lets its tokens live.
      lifetimeInSeconds: 60,
    });

    expect(describe(ours)).toEqual(describe(token));
    expect(ours).toMatch(/^k8s-aws-v1\.[\w-]+$/);
  },
);
