import type { ReactNode } from "react";
import { getInjectionToken2 } from "#core/container/injection-token.ts";

export type ReleaseNoteImage = { readonly source: string; readonly alternativeText: string };

/** Something new, which a picture shows. */
export type ReleaseNoteItem = {
  readonly header: string;
  readonly image?: ReleaseNoteImage;
  /** Paragraphs. A link in them leads to where the user finds it. */
  readonly description: ReactNode;
};

export type ReleaseNotes = {
  /** "2026-11-20" */
  readonly date: string;
  readonly items: readonly ReleaseNoteItem[];
};

/** One for each release. */
export const releaseNotesInjectionToken = getInjectionToken2<() => ReleaseNotes>({
  id: "release-notes",
  cardinality: "zero-or-many",
})();

/** The type of the tab, as the main view knows it. */
export const releaseNotesTabType = "release-notes";
