import * as podDetails from "./pod/pod-details.tsx";

/** What the details of each kind show besides what all objects have. */
export const detailsModules = [podDetails];
