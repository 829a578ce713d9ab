/*
 * Turns a token and a host into kubeconfig text, writes that text to disk and tells the path for a
 * cluster id. Adding a cluster and signing in again both use the same builder and writer, so their
 * files have the same form.
 */
import { getCloudKubeconfigPathInjectionToken } from "#clouds/accounts/main/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { base64 } from "#core/utilities/parsers/base64.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { dumpConfigYaml } from "#kube/kubeconfigs/format/contracts.ts";
import { writeFileAtomicallyInjectionToken } from "#storage/file-system/contracts.ts";

/**
 * The file holds one cluster, one context and one user, tied together by name. For host "h" and
 * username "ann", context "h" points to cluster "h" and user "ann", and is the current one. A name
 * changed in one place must change in its references too.
 */
export const buildTorvikKubeconfig = ({
  clusterHost,
  username,
  authToken,
  k8sApiUrl,
  caCertificatePem,
}: {
  readonly clusterHost: string;
  readonly username: string;
  readonly authToken: string;
  readonly k8sApiUrl: string;
  /**
   * Undefined when the system trusts the server. The authority field is then left out, and clients
   * fall back on the system's authorities. Otherwise the PEM text is encoded in base64, as the
   * format wants it.
   */
  readonly caCertificatePem: string | undefined;
}): string =>
  unwrapResult(
    dumpConfigYaml({
      apiVersion: "v1",
      kind: "Config",
      clusters: [
        {
          name: clusterHost,
          cluster: {
            server: k8sApiUrl,
            ...(caCertificatePem && {
              "certificate-authority-data": base64.encode(caCertificatePem),
            }),
          },
        },
      ],
      contexts: [{ name: clusterHost, context: { cluster: clusterHost, user: username } }],
      "current-context": clusterHost,
      users: [{ name: username, user: { token: authToken } }],
    }),
  );

/** Writes the kubeconfig of a cluster, which holds a token, for the user alone. */
export const writeTorvikKubeconfigInjectable = make(
  "write-torvik-kubeconfig",
  (di) =>
    async ({
      kubeconfigPath,
      kubeconfigData,
    }: {
      readonly kubeconfigPath: string;
      readonly kubeconfigData: string;
    }) => {
      const written = await di.inject(writeFileAtomicallyInjectionToken)(
        kubeconfigPath,
        kubeconfigData,
        { mode: 0o600 },
      );

      // A failed write comes back as an answer with a text, so callers must look at success before
      // they go on.
      return written.isOk
        ? { success: true, kubeconfigPath }
        : { success: false, error: formatUnknownError(written.error) };
    },
);

export const getTorvikKubeconfigPathInjectable = make(
  "get-torvik-kubeconfig-path",
  (di) => (clusterId: string) =>
    di.inject(getCloudKubeconfigPathInjectionToken)(clusterId, ["torvik"]),
);
