/*
 * Checks the rules that keep an unusable version off npm, starting from one publishable package
 * and spoiling a single thing in each case.
 */
import { expect, it } from "vitest";
import { getReasonNotToPublish } from "./publishability.ts";

/**
 * `theirs` leads to a local folder on purpose: its range isn't judged, as the application doesn't
 * serve it. The "./" of `main` has to be dropped to match the list of files.
 */
const packageJson = {
  name: "notes",
  version: "1.0.0",
  main: "./dist/index.js",
  dependencies: { "@k8sostrel/injectable": "^1.0.0", mobx: "^6.0.0", theirs: "file:../theirs" },
};
const publishable = {
  packageJson,
  files: ["package.json", "dist/index.js"],
  served: ["@k8sostrel/injectable", "mobx"],
  tag: undefined,
};

it("lets a version be published that others can run", () => {
  expect(getReasonNotToPublish(publishable)).toBeUndefined();
});

it("keeps back what nobody could load", () => {
  expect(getReasonNotToPublish({ ...publishable, files: ["package.json"] })).toContain(
    "would lack dist/index.js",
  );

  // The first two aren't version ranges at all. The last one parses, but no version is both above
  // 2 and below 1.
  for (const range of ["file:../injectable", "workspace:*", ">2 <1"]) {
    const dependencies = { "@k8sostrel/injectable": range };
    expect(
      getReasonNotToPublish({ ...publishable, packageJson: { ...packageJson, dependencies } }),
    ).toContain(`"@k8sostrel/injectable" at "${range}"`);
  }
});

it("offers a version from before a release only to those who ask for it", () => {
  const beta = { ...publishable, packageJson: { ...packageJson, version: "1.1.0-beta.1" } };

  expect(getReasonNotToPublish(beta)).toContain("--tag beta");
  // "latest" is npm's default, so naming it is refused just like giving no tag.
  expect(getReasonNotToPublish({ ...beta, tag: "latest" })).toContain("--tag beta");
  expect(getReasonNotToPublish({ ...beta, tag: "beta" })).toBeUndefined();
});
