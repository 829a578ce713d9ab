/*
 * Checks how containers of pods become images: which id an image gets, and which pods, platforms
 * and pull secrets are gathered under it. Pods are built from a map of image references to pulled
 * ids, and go through the real parser of image names with a fixed platform for all nodes.
 */
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { parseImageNameInjectionToken } from "#dashboards/registries/contracts.ts";
import { registryFeature } from "#dashboards/registries/feature.ts";
import { Pod } from "#kube/kinds/pod/pod.ts";
import { substitute } from "#testing/overrides.ts";
import { getImagesOfPods } from "./images-of-pods.ts";

const digest = `sha256:${"a".repeat(64)}`;

/**
 * Each image reference also serves as the name of its container, which is how the status finds its
 * way to the container. The spec comes last, so it can add fields or replace the containers.
 */
const getPod = (
  name: string,
  images: Readonly<Record<string, string | undefined>>,
  spec: object = {},
) =>
  new Pod({
    metadata: { name, namespace: "shop", uid: name },
    spec: {
      nodeName: "worker",
      containers: Object.keys(images).map((image) => ({ name: image, image })),
      ...spec,
    },
    status: {
      containerStatuses: Object.entries(images).map(([image, imageID]) => ({
        name: image,
        imageID,
      })),
    },
  });

/**
 * The parser comes from a container with the registry feature, so the expected ids rest on its
 * real defaults. Its warnings are silenced.
 */
const getImages = (...pods: readonly Pod[]) => {
  const di = createContainer("window");
  registerFeature(di, registryFeature);
  substitute(di, logWarningInjectionToken, () => {});

  return getImagesOfPods(pods, di.inject(parseImageNameInjectionToken), () => "linux/arm64");
};

it.each([
  ["nginx:1.29", `docker.io/library/nginx@${digest}`, `docker.io/library/nginx@${digest}`],
  ["nginx:1.29", `docker-pullable://nginx@${digest}`, `docker.io/library/nginx@${digest}`],
  ["reg:5000/p/q/app:2", digest, "reg:5000/p/q/app:2"],
  ["reg:5000/p/q/app:2", `docker://${digest}`, "reg:5000/p/q/app:2"],
  ["reg:5000/p/q/app:2", undefined, "reg:5000/p/q/app:2"],
  [`app@${digest}`, "", `docker.io/library/app@${digest}`],
  ["1.2.3.4.5/app", undefined, "1.2.3.4.5/app"],
])("knows the image %s, pulled as %s, by %s", (image, imageId, uid) => {
  expect(
    getImages(getPod("web", { [image]: imageId })).map(({ metadata }) => metadata.uid),
  ).toEqual([uid]);
});

// Both spellings of nginx come to the same name and tag, so the waiting pod takes over the digest
// of the running one. The debugged pod has no ordinary container, which shows that ephemeral ones
// count too.
it("lists an image once, with all pods that run it or wait for it", () => {
  const [image, ...others] = getImages(
    getPod("waiting", { nginx: undefined }),
    getPod(
      "running",
      { "docker.io/library/nginx": `docker.io/library/nginx@${digest}` },
      { imagePullSecrets: [{ name: "login" }] },
    ),
    getPod("debugged", {}, { ephemeralContainers: [{ name: "debugger", image: "busybox" }] }),
  );

  expect(image?.metadata).toMatchObject({
    uid: `docker.io/library/nginx@${digest}`,
    tag: "latest",
    platforms: ["linux/arm64"],
  });
  expect(image?.getName()).toBe("nginx");
  expect(image?.getPods().map(({ name }) => name)).toEqual(["waiting", "running"]);
  expect(image?.spec.imagePullSecrets).toEqual([{ name: "login", namespace: "shop" }]);
  expect(others.map((other) => other.getName())).toEqual(["busybox"]);
});
