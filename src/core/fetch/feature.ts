import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as contracts from "./contracts.ts";
import * as fetch from "./fetch.ts";
import * as headers from "./headers.ts";
import * as markdown from "./markdown.ts";
import * as requestInMain from "./request-in-main.ts";
import * as substitutes from "./substitutes.ts";

/** HTTP requests of the application's own. What makes them is in `main/` and `page/`. */
export const fetchFeature = getFeature({
  id: "fetch",
  register: (di) =>
    registerInjectablesFromModules(di, [
      contracts,
      fetch,
      headers,
      markdown,
      requestInMain,
      substitutes,
    ]),
});
