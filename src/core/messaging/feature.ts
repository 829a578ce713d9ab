import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import * as listening from "./listening.ts";
import * as senders from "./senders.ts";
import * as substitutes from "./substitutes.ts";

/** Listens to channels and sends on them. How that reaches other processes is in `main/` and `page/`. */
export const messagingFeature = getFeature({
  id: "messaging",
  register: (di) => registerInjectablesFromModules(di, [listening, senders, substitutes]),
  dependencies: [applicationFeature],
});
