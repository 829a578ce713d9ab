/*
 * Starts the whole application once, with main and window features together, and expects something
 * to be rendered before it quits. The two core features are unpacked for this: their dependencies
 * join the list, while the core itself and the application information are filtered out.
 */
import { expect, it } from "vitest";
import { applicationInformationFeature } from "#core/application/information/feature.ts";
import { type Feature, getFeature } from "#core/container/features/feature.ts";
import { blockInjectablesOfOtherWindows } from "#core/container/window-only.ts";
import { getApplicationStubForTesting } from "#testing/application-stub.ts";
import { mainFeatures, ostrelCoreMainFeature } from "./main/features.ts";
import { ostrelCoreRendererFeature, windowFeatures } from "./page/features.ts";
import { laterWindowFeatures } from "./page/later-features.ts";

/** All features but the one that only the bootstraps register. */
const getFeatures = (core: Feature, features: readonly Feature[]) =>
  [...(core.dependencies ?? []), ...features].filter(
    (feature) => feature !== core && feature !== applicationInformationFeature,
  );

/**
 * Acts on the container directly instead of registering modules, and stands first in the list of
 * renderer features.
 */
const applicationWindowFeature = getFeature({
  id: "application-window",
  register: (di) => blockInjectablesOfOtherWindows(di, "application"),
});

it("lets tests start an application with any features: they bring what stands in for the outside", async () => {
  // No override is made here, so a feature that reaches outside has to register its own
  // substitute, as the certificates feature does.
  const { startApplication, quitApplication, getRendered } = getApplicationStubForTesting({
    mainFeatures: getFeatures(ostrelCoreMainFeature, mainFeatures),
    rendererFeatures: [
      applicationWindowFeature,
      ...getFeatures(ostrelCoreRendererFeature, [...windowFeatures, ...laterWindowFeatures]),
    ],
  });

  await startApplication();
  expect(getRendered()).toBeDefined();
  await quitApplication();
});
