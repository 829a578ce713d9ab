import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { tellOfFileProblems } from "./tell-user.ts";

/** Tells the user what goes wrong with the files that the application keeps. */
export const fileProblemsWindowFeature = getFeature({
  id: "file-problems-window",
  register: (di) => di.register(tellOfFileProblems),
  dependencies: [computedChannelFeature],
});
