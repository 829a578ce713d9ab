import { observable } from "mobx";
import { make } from "#core/container/injectable.ts";

/** The user's files are read anew when it grows. */
export const awsFilesRevisionInjectable = make("aws-files-revision", () => observable.box(0));

/** The clusters of every profile that is watched are listed anew when it grows. */
export const awsDiscoveryRevisionInjectable = make("aws-discovery-revision", () =>
  observable.box(0),
);
