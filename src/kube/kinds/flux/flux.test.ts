/*
 * Checks the getters of the Flux kinds on small hand-made documents, without a cluster or a
 * container. Most cases are about what happens when fields are missing, empty or contradictory,
 * since that decides which fallback is taken.
 */
import { expect, it } from "vitest";
import { HelmRelease, Kustomization } from "./deployers.ts";
import { ImagePolicy } from "./images.ts";
import { Alert } from "./notifications.ts";
import { ExternalArtifact, GitRepository, HelmRepository, OCIRepository } from "./sources.ts";

const metadata = { name: "web", namespace: "flux-system" };

it.each([
  ["no status", undefined, false],
  ["True", [{ type: "Ready", status: "True" }], true],
  ["Unknown", [{ type: "Ready", status: "Unknown" }], false],
  [
    "the first of two",
    [
      { type: "Ready", status: "False", message: "no" },
      { type: "Ready", status: "True" },
    ],
    false,
  ],
])("is ready by its Ready condition: %s", (_, conditions, isReady) => {
  // Without conditions the spread adds nothing, so the object has no status at all rather than an
  // empty one.
  const object = new Kustomization({ metadata, ...(conditions && { status: { conditions } }) });
  // Methods can be handed out.
  const { isReady: getIsReady, getReadyMessage, getName } = object;

  // Called without their object, which works only as long as the methods stay bound to it.
  expect(getIsReady()).toBe(isReady);
  expect(getReadyMessage()).toBe(conditions?.[0]?.message);
  expect(getName()).toBe("web");
});

it("is suspended only by a true flag, and an external artifact never is", () => {
  const spec = { suspend: true };

  expect(new GitRepository({ metadata, spec }).isSuspended()).toBe(true);
  // The string "true" doesn't count, as the flag is compared strictly.
  expect(new GitRepository({ metadata, spec: { suspend: "true" } }).isSuspended()).toBe(false);
  expect(new ExternalArtifact({ metadata, spec }).isSuspended()).toBe(false);
});

it("reads the inventory of a Kustomization", () => {
  // The first id has an empty namespace and group but still four parts. The last two have three
  // and five parts, and are left out of the result.
  const entries = [
    { id: "_shop__Namespace", v: "v1" },
    { id: "shop_web_apps_Deployment", v: "v1" },
    { id: "shop_web_Deployment", v: "v1" },
    { id: "shop_web_apps_Deployment_more", v: "v1" },
  ];
  const inventory = new Kustomization({ metadata, status: { inventory: { entries } } });

  expect(inventory.getInventory()).toEqual([
    { namespace: "", name: "shop", group: "", kind: "Namespace", version: "v1", apiVersion: "v1" },
    {
      namespace: "shop",
      name: "web",
      group: "apps",
      kind: "Deployment",
      version: "v1",
      apiVersion: "apps/v1",
    },
  ]);
});

// The second case has an empty name in its history, which must not win over the name made of
// target namespace and object name. In the last one the history wins over the spec.
it.each([
  ["web", {}, []],
  ["prod-web", { targetNamespace: "prod" }, [{ name: "" }]],
  ["own", { targetNamespace: "prod", releaseName: "own" }, []],
  ["installed", { releaseName: "own" }, [{ name: "installed" }]],
])("knows the Helm release %s", (name, spec, history) => {
  expect(new HelmRelease({ metadata, spec, status: { history } }).getReleaseName()).toBe(name);
});

it("knows the deployed chart version and where Helm keeps the release", () => {
  const get = (spec: object, status: object) => {
    const release = new HelmRelease({ metadata, spec, status });

    return [release.getDeployedChartVersion(), release.getStorageNamespace()];
  };
  // The only revision, though failed, so its chart version is the one shown. Its empty namespace
  // is kept and wins over "prod".
  const failed = { status: "failed", chartVersion: "3.0", namespace: "" };

  expect(get({}, { lastAttemptedRevision: "1.0" })).toEqual(["1.0", "flux-system"]);
  expect(get({ targetNamespace: "prod" }, { history: [failed] })).toEqual(["3.0", ""]);
  // The deployed revision is second and is still preferred to the newer first. No revision has a
  // namespace here, so the spec decides, with the storage namespace before the target one.
  expect(
    get(
      { targetNamespace: "prod", storageNamespace: "store" },
      { history: [{ chartVersion: "3.0" }, { status: "deployed", chartVersion: "2.0" }] },
    ),
  ).toEqual(["2.0", "store"]);
});

// Without an order only the name of the policy remains, with no space behind it.
it.each([
  ["semver: 1.x", { semver: { range: "1.x" } }],
  ["numerical", { numerical: {} }],
  ["numerical asc", { numerical: { order: "asc" } }],
  ["alphabetical desc", { alphabetical: { order: "desc" } }],
  ["", undefined],
])('describes a policy as "%s"', (description, policy) => {
  expect(new ImagePolicy({ metadata, spec: { policy } }).getPolicyDescription()).toBe(description);
});

it("does without what the schemas of its kinds require", () => {
  // The chart is there but empty, and all else is missing from the spec. One document serves all
  // five classes, so each getter has to get by without its own fields.
  const document = { metadata, spec: { chart: {} } };

  expect(new HelmRelease(document).getSourceRef()).toBeUndefined();
  expect(new Alert(document).getProviderRefName()).toBeUndefined();
  expect(new ImagePolicy(document).getLatestImage()).toBeUndefined();
  expect(new HelmRepository(document).getType()).toBe("default");
  expect(new OCIRepository(document).getRefDisplay()).toBeUndefined();
});
