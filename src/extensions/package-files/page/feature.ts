/*
 * Registers in a window the components for texts, facts and pictures, along with the loaders of
 * images and avatars. Their modules are passed as namespaces, so a new injectable in one of them
 * has to be exported to be registered.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { environmentVariablesFeature } from "#core/platform/feature.ts";
import { sharedFunctionsWindowFeature } from "#core/shared-functions/page/feature.ts";
import { markdownFeature } from "#ui/components/markdown/feature.ts";
import { extensionFilesFeature } from "../feature.ts";
import * as extensionMarkdown from "./extension-markdown.tsx";
import * as fact from "./fact.tsx";
import * as pictures from "./pictures.tsx";

/** Draws what extensions say of themselves. */
export const extensionFilesWindowFeature = getFeature({
  id: "extension-files-window",
  register: (di) => registerInjectablesFromModules(di, [extensionMarkdown, fact, pictures]),
  dependencies: [
    environmentVariablesFeature,
    extensionFilesFeature,
    markdownFeature,
    sharedFunctionsWindowFeature,
  ],
});
