import { getFeature } from "#core/container/features/feature.ts";

/** Shows the user interface in every window. */
export const reactApplicationFeature = getFeature({
  id: "react-application",
  register: () => {},
});

/** Tells where the window's page comes from. */
export const routingFeature = getFeature({ id: "routing", register: () => {} });

/** The frame of the application window. */
export const rootLayoutFeature = getFeature({
  id: "root-layout-feature",
  register: () => {},
  dependencies: [reactApplicationFeature, routingFeature],
});
