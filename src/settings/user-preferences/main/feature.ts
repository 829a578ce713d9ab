import { getFeature } from "#core/container/features/feature.ts";
import { userPreferencesFeature } from "../feature.ts";

/** Lets main take over the preferences of older versions, and start the application at login. */
export const userPreferencesMainFeature = getFeature({
  id: "user-preferences-main-feature",
  register: () => {},
  dependencies: [userPreferencesFeature],
});
