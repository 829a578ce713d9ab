import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { sharedFunctionsMainFeature } from "#core/shared-functions/main/feature.ts";
import { fetchFeature } from "../feature.ts";
import * as fetch from "./fetch.ts";
import * as htmlToMarkdown from "./html-to-markdown.ts";
import * as privateHosts from "./private-hosts.ts";

/** Makes the requests, also those of windows. */
export const fetchMainFeature = getFeature({
  id: "fetch-main",
  register: (di) => registerInjectablesFromModules(di, [fetch, htmlToMarkdown, privateHosts]),
  dependencies: [fetchFeature, sharedFunctionsMainFeature],
});
