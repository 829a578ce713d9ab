/*
 * Adds the notes feature on import, so import it before the list is read.
 */
import type { Feature } from "#core/container/features/feature.ts";
import { windowFeatures } from "#start/page/features.ts";
import { notesFeature } from "./notes-feature.ts";

(windowFeatures as Feature[]).push(notesFeature);
