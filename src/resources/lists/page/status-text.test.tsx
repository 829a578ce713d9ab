/*
 * Checks which colour a state gets, and that deletion outweighs the state that an object reports.
 */
import { expect, it } from "vitest";
import { KubeObject } from "#kube/api/kube-object.ts";
import { getStatusColumn, StatusText } from "./status-text.tsx";

/**
 * Calls the component as a plain function and reads the style off its element, so nothing has to
 * be rendered.
 */
const getColor = (status: string) => StatusText({ status }).props.style.color;

it.each([
  "Error",
  "CrashLoopBackOff",
  "Init:CrashLoopBackOff",
  "CreateContainerConfigError",
  "ErrImageNeverPull",
  "InvalidImageName",
  "Init:OOMKilled",
  "ExitCode:3",
])("shows %s as a failure", (status) => {
  expect(getColor(status)).toBe(getColor("Failed"));
});

it("tells of what is being deleted, whatever it has last said of itself", () => {
  const { rawContent } = getStatusColumn(() => "Bound");
  const getText = (kind: string, metadata: object) =>
    rawContent?.(new KubeObject({ kind, metadata }));

  expect(getText("Lease", { deletionTimestamp: "2027-01-01T00:00:00Z" })).toBe("Terminating");
  expect(getText("Lease", {})).toBe("Bound");
  // The timestamp lies at the end of the grace period: 30 seconds before 00:00:30 the deletion
  // began.
  expect(
    new KubeObject({
      metadata: { deletionTimestamp: "2027-01-01T00:00:30Z", deletionGracePeriodSeconds: 30 },
    }).getDeletionStart(),
  ).toBe("2027-01-01T00:00:00.000Z");
});

it("has no colour for words that it does not know", () => {
  // Without its prefix this is "0/1", which is neither a known word nor shaped like a trouble.
  expect(getColor("Init:0/1")).toBeUndefined();
});
