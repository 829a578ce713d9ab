import { expect, it } from "vitest";
import { StatusText } from "./status-text.tsx";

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

it("has no colour for words that it does not know", () => {
  expect(getColor("Init:0/1")).toBeUndefined();
});
