/*
 * Declares the list columns and the detail rows for the projects of Argo CD. Both read the same
 * getters; the list takes plain arrays, while the details put each entry on a line of its own.
 */
import { appProjectsKindBunch } from "#kube/kinds/argo/argo-cd.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toLines } from "#resources/details/page/values.tsx";
import { getKindView } from "#resources/registering/page/kind-view.ts";
import { formatDestination } from "./source-and-destination.ts";

export const appProjectsBunch = getKindView(appProjectsKindBunch, {
  columns: [
    ["Description", 220, (project) => project.getDescription()],
    ["Sources", 240, (project) => project.getSourceRepos()],
    ["Destinations", 220, (project) => project.getDestinations().map(formatDestination)],
  ],
});

/**
 * A role shows as "admin: Full access", or as just "admin" without a description, since empty
 * parts are dropped before joining.
 */
export const appProjectDetails = getKindDetails(appProjectsKindBunch, {
  firstRows: [["Description", ({ object }) => object.getDescription()]],
  rows: [
    ["Sources", ({ object }) => toLines(object.getSourceRepos())],
    ["Destinations", ({ object }) => toLines(object.getDestinations().map(formatDestination))],
    [
      "Roles",
      ({ object }) =>
        toLines(
          object
            .getRoles()
            .map(({ name, description }) => [name, description].filter(Boolean).join(": ")),
        ),
    ],
  ],
});
