/*
 * Sorts template texts into labelled groups according to the folder each file lies in. The path
 * functions are passed in, so the grouping itself touches no file system.
 */
import type { ParsedPath } from "#core/basics/contracts.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";

export type TemplateOption = { readonly label: string; readonly value: string };

export type TemplateGroup = { readonly label: string; readonly options: readonly TemplateOption[] };

/** The user's templates by the folders that they lie in. */
export const groupTemplates = (
  templates: ReadonlyMap<string, string>,
  templatesFolder: string,
  {
    parsePath,
    getRelativePath,
  }: {
    readonly parsePath: (path: string) => ParsedPath;
    readonly getRelativePath: (from: string, to: string) => string;
  },
): readonly TemplateGroup[] => {
  // A Map keeps the order of insertion, so groups appear in the order in which their first
  // template is met.
  const groups = new Map<string, TemplateOption[]>();

  for (const [path, value] of templates) {
    const { dir, name } = parsePath(path);
    const folder = getRelativePath(templatesFolder, dir);
    // With the folder /t, the file /t/web/nginx.yaml goes to the group "web", while /t/pod.yaml
    // has no folder of its own and goes to "ungrouped". A folder that is really called "ungrouped"
    // shares that group.
    const label = folder === "" || folder === "." ? "ungrouped" : folder;
    getOrInsertWith(groups, label, () => []).push({ label: name, value });
  }

  return Array.from(groups, ([label, options]) => ({ label, options }));
};
