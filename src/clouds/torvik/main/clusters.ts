/*
 * Answers the page's requests to add a Torvik cluster, to sign in to one again and to remove one.
 * Adding runs through the URL, the duplicate check, the certificates, the token and the
 * kubeconfig, and returns early with an answer where a step fails, so a cluster is recorded only
 * after its kubeconfig has been written. Signing in again takes address, path and certificates
 * from the recorded entry and rewrites only the kubeconfig. Removing works the other way round:
 * first the file, then the entry. What they share is the persisted map of clusters, keyed by
 * cluster id, which is awaited before use.
 */
import { runInAction } from "mobx";
import { getPredictableIdInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { logErrorInjectionToken, logInfoInjectionToken } from "#core/logging/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { removeFileIfExistsInjectionToken } from "#storage/file-system/contracts.ts";
import {
  authenticateTorvikClusterChannel,
  reAuthenticateTorvikClusterChannel,
  removeTorvikClusterChannel,
  type TorvikAnswer,
  type TorvikApproval,
  type TorvikAuthentication,
  type TorvikCluster,
  torvikClustersPersistedInjectionToken,
} from "../contracts.ts";
import { validateTorvikCertificatesInjectable } from "./certificates.ts";
import { createTorvikHttpsAgentInjectable, requestTorvikAuthTokenInjectable } from "./engine.ts";
import {
  buildTorvikKubeconfig,
  getTorvikKubeconfigPathInjectable,
  writeTorvikKubeconfigInjectable,
} from "./kubeconfigs.ts";

/**
 * The Kubernetes API is expected on this port of the engine's own host. The certificate check and
 * the server URL in both kubeconfigs use it, so they must go on sharing one value, or the approved
 * certificate would belong to another port than the one used.
 */
const k8sApiPort = 6443;
/**
 * Stands in when the URL names no port. A URL parser also leaves the port empty for an https URL
 * that says 443, so Number("") gives 0 and the fallback gives 443, while "8443" stays 8443.
 */
const defaultPort = 443;

const fail = (error: string) => ({ success: false, error });

/** Answers with what was thrown. */
const withAnswerForErrors =
  <Request, Answer extends TorvikAnswer>(
    logError: (message: string) => void,
    what: string,
    work: (request: Request) => Promise<Answer>,
  ) =>
  async (request: Request): Promise<Answer | TorvikAnswer> => {
    try {
      // The await matters: returning the bare promise would let a rejection pass by the catch
      // below.
      return await work(request);
    } catch (error) {
      // Something thrown that is not an Error has no dependable message, so a fixed text takes its
      // place.
      const message = error instanceof Error ? error.message : "Unknown error occurred";
      logError(`${what}: ${message}`);

      // The requester gets a failed answer instead of a rejection, so it handles thrown errors and
      // expected failures in the same way.
      return fail(message);
    }
  };

/** The id of a cluster: one engine with one user is one cluster. */
export const torvikClusterIdForInjectable = make(
  "torvik-cluster-id-for",
  (di) => (clusterUrl: string, username: string) =>
    di.inject(getPredictableIdInjectionToken)("torvik", new URL(clusterUrl).origin, username),
);

/**
 * Gives a promise of the map, so handlers await it before they look up or change an entry.
 */
export const torvikClustersStateInjectable = make("torvik-clusters-state", (di) =>
  di.inject(torvikClustersPersistedInjectionToken).promise(),
);

/**
 * Sets the entry under its cluster id and would replace one that is already there. The check for
 * duplicates is the caller's task.
 */
export const addTorvikClusterInjectable = make(
  "add-torvik-cluster",
  (di) =>
    async (cluster: TorvikCluster): Promise<void> => {
      const torvikClustersState = await di.inject(torvikClustersStateInjectable);
      // This runs after an await, where an action begun earlier no longer holds, so the change to
      // observable state needs an action of its own.
      runInAction(() => torvikClustersState.set(cluster.clusterId, cluster));
    },
);

/**
 * Can be asked several times for one cluster: while a certificate still needs approval, the answer
 * carries its details, and the page repeats the request with one more accepted fingerprint. That
 * works because the handler records nothing until the last step.
 */
export const authenticateTorvikClusterInjectable = make("authenticate-torvik-cluster", (di) => {
  const logInfo = di.inject(logInfoInjectionToken);
  const logError = di.inject(logErrorInjectionToken);
  const torvikClusterIdFor = di.inject(torvikClusterIdForInjectable);
  const addTorvikCluster = di.inject(addTorvikClusterInjectable);
  const writeTorvikKubeconfig = di.inject(writeTorvikKubeconfigInjectable);
  const createTorvikHttpsAgent = di.inject(createTorvikHttpsAgentInjectable);
  const requestTorvikAuthToken = di.inject(requestTorvikAuthTokenInjectable);
  const validateTorvikCertificates = di.inject(validateTorvikCertificatesInjectable);

  const authenticateTorvikCluster = async ({
    clusterUrl,
    username,
    password,
    acceptedFingerprints,
  }: TorvikAuthentication): Promise<TorvikAnswer & TorvikApproval> => {
    const { protocol, hostname, port } = new URL(clusterUrl);

    if (protocol !== "https:") {
      return fail('The URL must begin with "https://", or everybody could read your password.');
    }

    logInfo(`Authenticating to Torvik cluster at ${clusterUrl}`);
    const torvikClustersState = await di.inject(torvikClustersStateInjectable);
    const clusterId = torvikClusterIdFor(clusterUrl, username);

    // The id is made from the origin and the username, so the same engine typed with another path
    // still counts as a duplicate, while a second username on it does not.
    if (torvikClustersState.has(clusterId)) {
      logError(`Cluster already exists: ${clusterUrl} with username ${username}`);

      return fail(
        `This cluster has already been added with username "${username}". Please use a different username or remove the existing cluster first.`,
      );
    }

    // Whatever the check tells besides the two certificates is kept in one rest object, to be
    // handed to the page as it is.
    const { torvikCertResult, k8sCertResult, ...check } = await validateTorvikCertificates({
      clusterHost: hostname,
      clusterPort: Number(port) || defaultPort,
      k8sApiPort,
      acceptedFingerprints,
    });

    // Both certificates are needed, that of the engine and that of the Kubernetes API. The check's
    // own fields are spread last, so an error among them replaces the general text.
    if (!torvikCertResult || !k8sCertResult) {
      return { error: "Certificate validation failed", ...check };
    }

    // The agent is built from the result of the check, so the connection that carries the password
    // is held to the system's authorities or to that one certificate.
    const token = await requestTorvikAuthToken({
      clusterUrl,
      username,
      password,
      httpsAgent: await createTorvikHttpsAgent(torvikCertResult),
    });

    // A refused login, status 401, comes back without an error text and gets the general one here.
    // Other failures bring their own.
    if (!token.authToken) {
      return fail(token.error ?? "Authentication failed");
    }

    // Undefined stands for "trusted by the system" from here on. Signing in again reads it back
    // that way, so a certificate must be stored only when the system does not trust it.
    const caCertificate = torvikCertResult.trustedBySystem ? undefined : torvikCertResult.pemCert;
    const k8sCaCertificate = k8sCertResult.trustedBySystem ? undefined : k8sCertResult.pemCert;
    const kubeconfigPath = await di.inject(getTorvikKubeconfigPathInjectable)(clusterId);
    const written = await writeTorvikKubeconfig({
      kubeconfigPath,
      kubeconfigData: buildTorvikKubeconfig({
        clusterHost: hostname,
        username,
        authToken: token.authToken,
        k8sApiUrl: `https://${hostname}:${k8sApiPort}`,
        caCertificatePem: k8sCaCertificate,
      }),
    });

    if (!written.success) {
      return fail(written.error ?? "Failed to write kubeconfig");
    }

    // Comes last on purpose: had the entry been made before a failing step, the next try would be
    // turned away as a duplicate.
    await addTorvikCluster({
      clusterId,
      authUrl: clusterUrl,
      clusterHost: hostname,
      username,
      kubeconfigPath,
      caCertificate,
      k8sCaCertificate,
    });

    return { success: true };
  };

  return withAnswerForErrors(logError, "Torvik authentication error", authenticateTorvikCluster);
});

/**
 * Gets a new token for a recorded cluster and puts it in the same kubeconfig. There is no approval
 * of certificates here: the stored ones decide, so a server that now shows another one makes the
 * request for the token fail.
 */
export const reAuthenticateTorvikClusterInjectable = make(
  "re-authenticate-torvik-cluster",
  (di) => {
    const logInfo = di.inject(logInfoInjectionToken);
    const logError = di.inject(logErrorInjectionToken);
    const writeTorvikKubeconfig = di.inject(writeTorvikKubeconfigInjectable);
    const createTorvikHttpsAgent = di.inject(createTorvikHttpsAgentInjectable);
    const requestTorvikAuthToken = di.inject(requestTorvikAuthTokenInjectable);

    const reAuthenticateTorvikCluster = async ({
      clusterId,
      username,
      password,
    }: {
      readonly clusterId: string;
      readonly username: string;
      readonly password: string;
    }): Promise<TorvikAnswer> => {
      // Empty strings count as missing too, so a blank password is turned down before the engine
      // is asked.
      if (!clusterId || !username || !password) {
        logError("Missing required fields for re-authentication");

        return fail("Missing required fields (clusterId, username, or password)");
      }

      logInfo(`Re-authenticating to Torvik cluster: ${clusterId}`);
      const cluster = (await di.inject(torvikClustersStateInjectable)).get(clusterId);

      if (!cluster) {
        logError(`Cluster not found: ${clusterId}`);

        return fail("Cluster not found");
      }

      const { authUrl, clusterHost, kubeconfigPath, caCertificate, k8sCaCertificate } = cluster;
      // Trust is rebuilt from the entry: no stored certificate means the system's authorities, a
      // stored one means that certificate alone.
      const token = await requestTorvikAuthToken({
        clusterUrl: authUrl,
        username,
        password,
        httpsAgent: await createTorvikHttpsAgent({
          trustedBySystem: !caCertificate,
          pemCert: caCertificate,
        }),
      });

      if (!token.authToken) {
        return fail(token.error ?? "Authentication failed");
      }

      // Only the file changes. The entry holds no token, so there is nothing in it to renew.
      const written = await writeTorvikKubeconfig({
        kubeconfigPath,
        kubeconfigData: buildTorvikKubeconfig({
          clusterHost,
          username,
          authToken: token.authToken,
          k8sApiUrl: `https://${clusterHost}:${k8sApiPort}`,
          caCertificatePem: k8sCaCertificate,
        }),
      });

      if (!written.success) {
        return fail(written.error ?? "Failed to write kubeconfig");
      }

      logInfo(`Successfully re-authenticated and updated kubeconfig for cluster: ${clusterId}`);

      return { success: true };
    };

    return withAnswerForErrors(
      logError,
      "Torvik re-authentication error",
      reAuthenticateTorvikCluster,
    );
  },
);

/**
 * The injected handler already turns thrown errors into answers, so the listener passes it on
 * unwrapped.
 */
export const authenticateAnswer = getRequestChannelListenerInjectable({
  channel: authenticateTorvikClusterChannel,
  getHandler: (di) => di.inject(authenticateTorvikClusterInjectable),
});

export const reAuthenticateAnswer = getRequestChannelListenerInjectable({
  channel: reAuthenticateTorvikClusterChannel,
  getHandler: (di) => di.inject(reAuthenticateTorvikClusterInjectable),
});

export const removeAnswer = getRequestChannelListenerInjectable({
  channel: removeTorvikClusterChannel,
  getHandler:
    (di) =>
    async ({ clusterId }) => {
      const torvikClustersState = await di.inject(torvikClustersStateInjectable);
      const cluster = torvikClustersState.get(clusterId);

      if (!cluster) {
        return fail("Cluster not found");
      }

      // The request brings only an id, so the path is taken from the entry, which therefore has to
      // exist until the file is gone.
      const removed = await di.inject(removeFileIfExistsInjectionToken)(cluster.kubeconfigPath);

      // A token that is left behind must not be forgotten.
      if (!removed.isOk) {
        return fail(formatUnknownError(removed.error));
      }

      // Reached only after the file was dealt with. After a failure the entry keeps its path, and
      // the removal can be tried again.
      runInAction(() => torvikClustersState.delete(clusterId));

      return { success: true };
    },
});
