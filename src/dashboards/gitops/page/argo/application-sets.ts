/*
 * Declares the list columns and the detail rows for application sets. Project, sources and
 * destination are read from the set's template, so they describe the applications it generates and
 * not the set itself. The list shows just the repository addresses, while the details format the
 * sources in full.
 */
import { type ApplicationSet, applicationSetsKindBunch } from "#kube/kinds/argo/argo-cd.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toLines, toLink } from "#resources/details/page/values.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { getKindView } from "#resources/registering/page/kind-view.ts";
import { formatDestination, formatSource } from "./source-and-destination.ts";
import { getAttentionRow } from "./trouble.ts";
import { argoApiVersion } from "./values.tsx";

/**
 * The status comes from the same `getAttentionRow` as the dashboard's attention panel. A set for
 * which it gives no row counts as "Healthy".
 */
export const applicationSetsBunch = getKindView(applicationSetsKindBunch, {
  columns: [
    getStatusColumn(
      (applicationSet: ApplicationSet) => getAttentionRow(applicationSet)?.health ?? "Healthy",
      { size: 100 },
    ),
    ["Generators", 130, (applicationSet) => applicationSet.getGeneratorTypes()],
    ["Project", 100, (applicationSet) => applicationSet.getTemplateProject()],
    [
      "Destination",
      160,
      (applicationSet) => formatDestination(applicationSet.getTemplateDestination()),
    ],
    [
      "Source",
      240,
      (applicationSet) => applicationSet.getTemplateSources().map(({ repoURL }) => repoURL),
    ],
  ],
});

/**
 * A condition reads "ErrorOccurred: True, no such repository", or "ErrorOccurred: True" when it
 * has no message. The project is linked within the set's own namespace.
 */
export const applicationSetDetails = getKindDetails(applicationSetsKindBunch, {
  firstRows: [
    [
      "Conditions",
      ({ object }) =>
        toLines(
          object
            .getConditions()
            .map(
              ({ type, status, message }) => `${type}: ${status}${message ? `, ${message}` : ""}`,
            ),
        ),
    ],
  ],
  rows: [
    ["Generators", ({ object }) => object.getGeneratorTypes()],
    ["Go Template", ({ object }) => (object.isGoTemplate() ? "Yes" : "No")],
    [
      "Project",
      ({ object, ...tab }) =>
        toLink(argoApiVersion, "AppProject", object.getTemplateProject(), tab, object.getNs()),
    ],
    ["Sources", ({ object }) => toLines(object.getTemplateSources().map(formatSource))],
    ["Destination", ({ object }) => formatDestination(object.getTemplateDestination())],
  ],
});
