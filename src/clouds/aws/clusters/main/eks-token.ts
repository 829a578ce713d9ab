import type { AwsCredentialProvider } from "#clouds/aws/credentials/main/contracts.ts";
import { base64 } from "#core/utilities/parsers/base64.ts";

/**
 * Makes what a cluster of EKS takes for a token: a signed request that tells AWS's word on who the user is,
 * good for that cluster alone.
 */
export const createEksToken = async ({
  credentials,
  region,
  clusterName,
  lifetimeInSeconds,
}: {
  readonly credentials: AwsCredentialProvider;
  readonly region: string;
  readonly clusterName: string;
  readonly lifetimeInSeconds: number;
}): Promise<string> => {
  const [{ partition }, { Sha256 }, { buildQueryString, HttpRequest }, { SignatureV4 }] =
    await Promise.all([
      import("@aws-sdk/core/client"),
      import("@smithy/core/checksum"),
      import("@smithy/core/protocols"),
      import("@smithy/signature-v4"),
    ]);
  const hostname = `sts.${region}.${partition(region).dnsSuffix}`;

  const { query = {} } = await new SignatureV4({
    credentials,
    region,
    service: "sts",
    sha256: Sha256,
  }).presign(
    new HttpRequest({
      protocol: "https:",
      hostname,
      path: "/",
      headers: { host: hostname, "x-k8s-aws-id": clusterName },
      query: { Action: "GetCallerIdentity", Version: "2011-06-15" },
    }),
    { expiresIn: lifetimeInSeconds },
  );

  return `k8s-aws-v1.${base64.urlEncode(`https://${hostname}/?${buildQueryString(query)}`)}`;
};
