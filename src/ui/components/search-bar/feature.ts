/*
 * Registers what makes the library of a search bar and what stores its searches, and pulls in the
 * icon, input and persisted state features along with them.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { inputFeature } from "#ui/components/inputs/feature.ts";
import { getSearchLibraryInjectable, storedSearchesInjectable } from "./search-library.ts";

export const searchInputToolbarFeature = getFeature({
  id: "search-input-toolbar",
  register: (di) => di.register(getSearchLibraryInjectable, storedSearchesInjectable),
  dependencies: [iconFeature, inputFeature, persistedStateFeature],
});
