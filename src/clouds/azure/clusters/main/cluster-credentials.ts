/*
 * Asks Azure's management API for the kubeconfig of a cluster and takes certificates out of the
 * answer. `buildCredentialUrl` makes the address for the administrator's or the user's credential,
 * and `fetchCredentialsInjectable` sends the request. The parsed body of the answer then goes to
 * one of the two `extract` functions, which both read the kubeconfig through `readKubeconfigOf`.
 */
import type { ExecCredentialStatus } from "#clouds/accounts/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { fetchInjectionToken } from "#core/fetch/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { base64 } from "#core/utilities/parsers/base64.ts";
import { yaml } from "#core/utilities/parsers/yaml.ts";

type CredentialRequest = {
  readonly subscriptionId: string;
  readonly resourceGroupName: string;
  readonly clusterName: string;
  /** The user's, for the management API. */
  readonly token: string;
  readonly managementEndpoint: string;
};

type CredentialAction = "listClusterAdminCredential" | "listClusterUserCredential";

/** Keeps a name from leading to another operation. */
const toPathPart = (name: string) => {
  // `encodeURIComponent` turns "a/b" into "a%2Fb" but leaves dots alone, and a URL resolves ".."
  // by dropping the part before it. These two names therefore have to be refused.
  if (name === "." || name === "..") {
    throw new Error(`Azure knows nothing by the name "${name}"`);
  }

  return encodeURIComponent(name);
};

/**
 * For "blue" in "blue-group" of "sub-one" the path is
 * /subscriptions/sub-one/resourceGroups/blue-group/providers/Microsoft.ContainerService/managedClusters/blue/,
 * followed by the action.
 */
export const buildCredentialUrl = (
  { managementEndpoint, subscriptionId, resourceGroupName, clusterName }: CredentialRequest,
  action: CredentialAction,
): string =>
  [
    `${managementEndpoint}/subscriptions/${toPathPart(subscriptionId)}`,
    `resourceGroups/${toPathPart(resourceGroupName)}`,
    "providers/Microsoft.ContainerService/managedClusters",
    toPathPart(clusterName),
    `${action}?api-version=2023-01-01`,
  ].join("/");

export const fetchCredentialsInjectable = getInjectable({
  id: "fetch-credentials",
  causesSideEffects: true,
  instantiate: (di) => (request: CredentialRequest, action: CredentialAction) =>
    di.inject(fetchInjectionToken)(buildCredentialUrl(request, action), {
      method: "POST",
      headers: {
        Authorization: `Bearer ${request.token}`,
        "Content-Type": "application/json",
      },
    }),
});

/** Thrown where a cluster has no certificate for its user: it takes tokens alone. */
export class MissingClientCertError extends Error {
  override readonly name = "MissingClientCertError";

  constructor() {
    super("No client certificate or key found in kubeconfig");
  }
}

type Kubeconfig = {
  readonly clusters?: readonly { readonly cluster?: Readonly<Record<string, string>> }[];
  readonly users?: readonly { readonly user?: Readonly<Record<string, string>> }[];
};

/** The kubeconfig in Azure's answer. */
const readKubeconfigOf = (body: unknown): Kubeconfig => {
  // Only the first kubeconfig counts; a missing list and an empty one both end in the error below.
  const [kubeconfig] =
    (body as { readonly kubeconfigs?: readonly { readonly value: string }[] }).kubeconfigs ?? [];

  if (!kubeconfig) {
    throw new Error("No kubeconfig returned from Azure RM API");
  }

  const parsed = yaml.parse(base64.decode(kubeconfig.value));

  if (!parsed.isOk) {
    throw new Error(`Failed to parse kubeconfig: ${formatUnknownError(parsed.error)}`);
  }

  // An empty document becomes a kubeconfig without entries, so the callers need not deal with
  // null.
  return (parsed.value ?? {}) as Kubeconfig;
};

/** The certificate by which the cluster knows its user. */
export const extractClientCertCredentials = (body: unknown): ExecCredentialStatus => {
  const [entry] = readKubeconfigOf(body).users ?? [];

  if (!entry) {
    throw new Error("No users found in kubeconfig");
  }

  const { "client-certificate-data": certificate, "client-key-data": key } = entry.user ?? {};

  // An empty text counts as missing, and neither half is of use without the other.
  if (!certificate || !key) {
    throw new MissingClientCertError();
  }

  // Decoded because kubectl takes these as plain text from a token command. The certificate
  // authority below stays in base64, the form in which a kubeconfig holds it.
  return { clientCertificateData: base64.decode(certificate), clientKeyData: base64.decode(key) };
};

/** The certificate authority of a cluster, in base64. */
export const extractCertificateAuthority = (body: unknown): string | undefined =>
  readKubeconfigOf(body).clusters?.[0]?.cluster?.["certificate-authority-data"];
