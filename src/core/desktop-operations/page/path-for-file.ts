import { getInjectable } from "#core/container/injectable.ts";
import { pathOfFile } from "#desktop/page/path-of-file.ts";
import { getPathForFileInjectionToken } from "../contracts.ts";
import { mainProcessInjectionToken } from "./contracts.ts";

export const getPathForFileInjectable = getInjectable({
  id: "get-path-for-file",
  injectionToken: getPathForFileInjectionToken,
  causesSideEffects: true,
  instantiate: (di) => (file) => pathOfFile(di.inject(mainProcessInjectionToken), file),
});
