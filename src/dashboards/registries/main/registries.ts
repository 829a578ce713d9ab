/*
 * Answers requests that come in over the application's channels for digests, manifests, histories
 * and vulnerabilities of images. A request names an image and its cluster, perhaps with a pull
 * secret and a registry service in that cluster. A handler first checks that the registry can be
 * reached from here, and then hands the request as an image context to the registry client.
 * Vulnerabilities may take another way: the detector tells whether the host is of the kind
 * "brisca", whose scan results are fetched separately.
 */
import { join } from "node:path";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { isPrivateHostInjectable, legacyFetchInjectable } from "#core/fetch/contracts.ts";
import { logErrorInjectionToken, logWarningInjectionToken } from "#core/logging/contracts.ts";
import {
  getRequestChannelListenerInjectable,
  type RequestChannel,
} from "#core/messaging/contracts.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { clusterRecordInjectionToken } from "#kube/clusters/records/contracts.ts";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { getClusterApiUrlInjectionToken } from "#kube/kubeconfigs/contracts.ts";
import {
  readFileAtomicallyInjectionToken,
  writeFileAtomicallyInjectionToken,
} from "#storage/file-system/contracts.ts";
import {
  DEFAULT_REGISTRY,
  getDigestByTagChannel,
  getImageHistoryChannel,
  getManifestChannel,
  getManifestListChannel,
  getRegistryVulnerabilitiesChannel,
  type ParsedImageName,
  parseImageNameInjectionToken,
  type RegistryRequest,
} from "../contracts.ts";
import { getScanResultOfBrisca } from "./brisca.ts";
import { DistributionV2 } from "./distribution-v2.ts";
import { getEcrTokenInjectable } from "./ecr-token.ts";
import type { ImageContext } from "./registry-client.ts";
import { RegistryDetector } from "./registry-detector.ts";

/** As container runtimes do it, in clear only on this computer. */
export const getRegistryAddress = ({
  registry = DEFAULT_REGISTRY,
  port,
}: ParsedImageName): string => {
  if (registry === DEFAULT_REGISTRY) {
    return "https://registry-1.docker.io";
  }

  return `${isLoopbackHost(registry) ? "http" : "https"}://${registry}${port ? `:${port}` : ""}`;
};

const isLoopbackHost = (host: string) => /^(?:localhost|127(?:\.\d+){3}|\[::1\])$/.test(host);

/**
 * Fails for the registry of an image that is on the cluster's own nodes: "localhost:5000" means the user's computer
 * only where that runs the cluster, too.
 */
export const expectRegistryInReachInjectable = make(
  "expect-registry-in-reach",
  (di) =>
    async ([imageReference, clusterId, , localRegistryService]: RegistryRequest): Promise<void> => {
      const { registry = "" } = di.inject(parseImageNameInjectionToken)(imageReference);

      // A registry service is asked through the API server of its cluster, so the host in the
      // image name doesn't matter then. An image that names no registry becomes "" here, which is
      // no loopback host, and passes too.
      if (localRegistryService || !isLoopbackHost(registry)) {
        return;
      }

      const getApiUrl = await di.inject(getClusterApiUrlInjectionToken, clusterId);
      const apiUrl = await getApiUrl();
      // To clusters of clouds and spaces, a loopback address is only where the way begins.
      const isElsewhere = di.inject(clusterRecordInjectionToken, clusterId).get()?.origin;

      if (isElsewhere || !apiUrl.isOk || !isLoopbackHost(new URL(apiUrl.value).hostname)) {
        throw new Error(`The registry ${registry} is on the nodes of the cluster, out of reach`);
      }
    },
);

export const registryDetectorInjectable = make(
  "registry-detector",
  (di) =>
    new RegistryDetector({
      fetch: di.inject(legacyFetchInjectable),
      briscaHost: di.inject(buildSettingInjectionToken, "OSTREL_BRISCA_HOST"),
    }),
);

export const registryClientInjectable = make("registry-client", async (di) => {
  const userData = await di.inject(directoryForUserDataInjectionToken);
  const parseImageName = di.inject(parseImageNameInjectionToken);
  // Separate directories keep the kinds of answers from overwriting each other's files.
  const getDirectory = (name: string) => join(userData, "registry-cache", name);

  return new DistributionV2({
    getRegistryHostUrlFromImageFor: () => (reference) =>
      getRegistryAddress(parseImageName(reference)),
    fetch: di.inject(legacyFetchInjectable),
    // Injected when a cluster is asked, since its id is known only from the request.
    fetchFromCluster: (clusterId) => di.inject(fetchFromClusterInjectionToken, clusterId),
    isPrivateHost: di.inject(isPrivateHostInjectable),
    getEcrToken: di.inject(getEcrTokenInjectable),
    registryDetector: di.inject(registryDetectorInjectable),
    parseImageName,
    logError: di.inject(logErrorInjectionToken),
    logWarning: di.inject(logWarningInjectionToken),
    readFileAtomically: di.inject(readFileAtomicallyInjectionToken),
    writeFileAtomically: di.inject(writeFileAtomicallyInjectionToken),
    directoryForManifest: getDirectory("manifests"),
    directoryForManifestList: getDirectory("manifest-lists"),
    directoryForImageHistory: getDirectory("image-histories"),
  });
});

/**
 * Builds the listener of a channel that one method of the client can answer. The check of reach is
 * part of it, so a channel added this way has it as well.
 */
const answer = <Answer>(
  channel: RequestChannel<RegistryRequest, Answer>,
  ask: (client: DistributionV2, image: ImageContext) => Promise<Answer>,
) =>
  getRequestChannelListenerInjectable({
    channel,
    getHandler: async (di) => {
      // Awaited while the handler is made and not per request, so the requests of a handler share
      // what the client has learned of the hosts.
      const client = await di.inject(registryClientInjectable);
      const expectInReach = di.inject(expectRegistryInReachInjectable);

      return async (request) => {
        // Has to come first: it throws before a registry on the user's computer could be asked for
        // an image that is meant to come from the nodes.
        await expectInReach(request);
        const [imageReference, clusterId, pullCredentials, localRegistryService] = request;

        return ask(client, { imageReference, clusterId, pullCredentials, localRegistryService });
      };
    },
  });

export const digestByTagListenerInjectable = answer(getDigestByTagChannel, (client, image) =>
  client.getDigestByTag(image),
);
export const manifestListenerInjectable = answer(getManifestChannel, (client, image) =>
  client.getManifest(image),
);
export const manifestListListenerInjectable = answer(getManifestListChannel, (client, image) =>
  client.getManifestList(image),
);
export const imageHistoryListenerInjectable = answer(getImageHistoryChannel, (client, image) =>
  client.getImageHistory(image),
);

export const registryVulnerabilitiesListenerInjectable = getRequestChannelListenerInjectable({
  channel: getRegistryVulnerabilitiesChannel,
  getHandler: async (di) => {
    const client = await di.inject(registryClientInjectable);
    const detector = di.inject(registryDetectorInjectable);
    const dependencies = {
      fetch: di.inject(legacyFetchInjectable),
      parseImageName: di.inject(parseImageNameInjectionToken),
      logError: di.inject(logErrorInjectionToken),
      logWarning: di.inject(logWarningInjectionToken),
    };

    const expectInReach = di.inject(expectRegistryInReachInjectable);

    return async (request) => {
      await expectInReach(request);
      const [imageReference, clusterId, pullCredentials, localRegistryService] = request;
      const image = { imageReference, clusterId, pullCredentials, localRegistryService };
      const host = getRegistryAddress(dependencies.parseImageName(imageReference));

      // The service in the cluster is tested first, so that with one the host in the image name is
      // not probed. For a host of unknown kind, the detector may send a request of its own here.
      return !localRegistryService && (await detector.getRegistryType(host)) === "brisca"
        ? getScanResultOfBrisca(host, image, dependencies)
        : client.getVulnerabilities(image);
    };
  },
});
