import { observable } from "mobx";
import { make } from "#core/container/injectable.ts";

/** Has the user's files read anew when it grows. */
export const awsFilesRevisionInjectable = make("aws-files-revision", () => observable.box(0));

/** Has the clusters of every profile that is watched listed anew when it grows. */
export const awsDiscoveryRevisionInjectable = make("aws-discovery-revision", () =>
  observable.box(0),
);
