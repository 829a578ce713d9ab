/*
 * Turns a list of pods into the distinct images they use. Each container first becomes a use, with
 * its parsed reference and the digest if one is known; uses with the same id are then grouped, and
 * each group makes one image. All uses must be collected before ids are given out, because a pod
 * that has not pulled yet borrows the digest from another.
 */
import { compact, groupBy, uniq, uniqBy } from "es-toolkit";
import {
  getFullImageName,
  getRepositoryPath,
  type ParsedImageName,
} from "#dashboards/registries/contracts.ts";
import { getSyntheticPath } from "#kube/api/synthetic-objects.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import { OciImage, type OciImageMetadata } from "./oci-image.ts";

type Use = {
  readonly pod: Pod;
  /** As the pod names it. */
  readonly reference: string;
  readonly parsed: ParsedImageName;
  /** What the node has pulled. */
  readonly digest: string | undefined;
};

/** Some runtimes tell an id of their own, which no registry knows. */
const getPulledDigest = (imageId = ""): string | undefined =>
  /^[^@]+@(sha\d+:[0-9a-f]+)$/.exec(imageId.replace(/^docker-pullable:\/\//, ""))?.[1];

const getUses = (pod: Pod, parse: (reference: string) => ParsedImageName): readonly Use[] => {
  const { containers = [], initContainers = [], ephemeralContainers = [] } = pod.spec;
  const {
    containerStatuses = [],
    initContainerStatuses = [],
    ephemeralContainerStatuses = [],
  } = pod.status ?? {};
  // One map can hold the statuses of all three kinds, as Kubernetes keeps container names unique
  // within a pod.
  const statuses = new Map(
    [...containerStatuses, ...initContainerStatuses, ...ephemeralContainerStatuses].map(
      (status) => [status.name, status],
    ),
  );

  return [...containers, ...initContainers, ...ephemeralContainers].flatMap(({ name, image }) => {
    if (!image) {
      return [];
    }

    const parsed = parse(image);

    // A digest in the pod's own reference goes before the one in the status, and is known even
    // before anything is pulled.
    return {
      pod,
      reference: image,
      parsed,
      digest: parsed.digest ?? getPulledDigest(statuses.get(name)?.imageID),
    };
  });
};

const getNameWithTag = ({ reference, parsed }: Use) =>
  parsed.imageName ? `${getFullImageName(parsed)}:${parsed.tag ?? ""}` : reference;

/** The images that pods run, each with the pods. */
export const getImagesOfPods = (
  pods: readonly Pod[],
  parse: (reference: string) => ParsedImageName,
  getPlatform: (nodeName: string) => string | undefined,
): readonly OciImage[] => {
  const uses = pods.flatMap((pod) => getUses(pod, parse));
  // When nodes have pulled different digests for the same tag, the last one in the order of the
  // pods stays in the map. It matters only for uses without a digest.
  const digests = new Map(
    uses.filter(({ digest }) => digest).map((use) => [getNameWithTag(use), use.digest]),
  );

  const getId = (use: Use): string => {
    // A pod that waits for an image will run what others of that tag do.
    const digest = use.digest ?? digests.get(getNameWithTag(use));

    // With a digest, the tag is not part of the id: "nginx:1.29" and "nginx:latest" at the same
    // digest are one image. Without one, the id is like "docker.io/library/nginx:1.29".
    return digest && use.parsed.imageName
      ? `${getFullImageName(use.parsed)}@${digest}`
      : getNameWithTag(use);
  };

  return Object.entries(groupBy(uses, getId)).map(([uid, group]) => {
    const [{ parsed }] = group as [Use];
    // A pod with two containers of the same image must count once, or it would own the image
    // twice.
    const podsOfImage = uniq(group.map(({ pod }) => pod));
    const nodeNames = uniq(compact(podsOfImage.map((pod) => pod.getNodeName())));
    // An id made from a tag has no "@", so the digest is undefined and left out of the metadata
    // below.
    const digest = uid.split("@")[1];
    // Uses in a group can differ in their tags; the first that is there is shown.
    const tag = group.map((use) => use.parsed.tag).find(Boolean);

    const metadata: OciImageMetadata = {
      uid,
      name: uid,
      selfLink: getSyntheticPath(OciImage, uid),
      namespace: podsOfImage[0]?.getNs() ?? "",
      fullName: parsed.imageName ? getFullImageName(parsed) : "",
      registry: parsed.imageName ? getRepositoryPath(parsed) : "",
      ...(tag && { tag }),
      ...(digest && { digest }),
      nodeNames,
      platforms: uniq(compact(nodeNames.map(getPlatform))),
      ownerReferences: podsOfImage.map((pod) => ({
        apiVersion: "v1",
        kind: "Pod",
        name: pod.getName(),
        namespace: pod.getNs(),
        uid: pod.getId(),
      })),
    };

    // Pods name secrets without a namespace, as they mean their own. The image spans namespaces,
    // so each name needs the one of its pod.
    const imagePullSecrets = podsOfImage.flatMap((pod) =>
      (pod.spec.imagePullSecrets ?? []).map(({ name = "" }) => ({
        name,
        namespace: pod.getNs() ?? "",
      })),
    );

    return new OciImage({
      apiVersion: OciImage.apiVersion,
      kind: OciImage.kind,
      metadata,
      spec: { imagePullSecrets: uniqBy(imagePullSecrets, (secret) => JSON.stringify(secret)) },
    });
  });
};
