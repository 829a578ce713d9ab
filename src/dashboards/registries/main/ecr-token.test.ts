/*
 * Checks which AWS profile logs in to the registry of an account, with the SDK sent to an endpoint
 * that the test starts. The configuration holds one profile for each way of choosing: by its SSO
 * account, by the account within its role, and the default one where neither fits.
 */
import { expect, it, onTestFinished, vi } from "vitest";
import { getAwsClientOptionsInjectionToken } from "#clouds/aws/credentials/main/contracts.ts";
import { loadAwsSharedConfigFilesInjectionToken } from "#clouds/aws/files/main/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { result } from "#core/utilities/results/result.ts";
import { startStandInAws } from "#test/clouds/stand-in-aws.ts";
import { cast } from "#testing/cast.ts";
import { substitute } from "#testing/overrides.ts";
import { getEcrTokenInjectable } from "./ecr-token.ts";

// Account 777788889999 also stands in "sso-session.work", but such a section is no profile, so the
// last row has to end at "default".
it.each([
  ["111122223333", "signed-in"],
  ["444455556666", "with-role"],
  ["777788889999", "default"],
])("logs in to the registry of account %s by the profile %s", async (account, profile) => {
  const aws = await startStandInAws();
  onTestFinished(aws.stop);
  // The SDK takes its endpoint from this variable, so it is set before the token is asked for.
  vi.stubEnv("AWS_ENDPOINT_URL", aws.endpoint);
  onTestFinished(() => void vi.unstubAllEnvs());
  const di = createContainer("main");
  substitute(di, loadAwsSharedConfigFilesInjectionToken, async () =>
    result.ok({
      configFile: {
        "sso-session.work": { sso_account_id: "777788889999" },
        "signed-in": { sso_account_id: "111122223333" },
        "with-role": { role_arn: "arn:aws:iam::444455556666:role/reader" },
      },
      credentialsFile: { default: {} },
    }),
  );
  // The profile's name serves as the access key, so the token can show which profile was chosen.
  substitute(di, getAwsClientOptionsInjectionToken, async (accessKeyId, region) =>
    cast({ credentials: async () => ({ accessKeyId, secretAccessKey: "some-secret" }), region }),
  );
  di.register(getEcrTokenInjectable);

  const token = await di.inject(getEcrTokenInjectable)(
    `https://${account}.dkr.ecr.eu-north-1.amazonaws.com`,
  );

  expect(atob(token ?? "")).toBe(`AWS:${profile} in eu-north-1`);
});
