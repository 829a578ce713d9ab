/*
 * Runs the parser of image references in a small container with a mocked warning logger. One table
 * lists references with the id and parts they must give, the other those that must yield the empty
 * result, along with whether a warning is due.
 */
import { expect, it, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { parseImageNameInjectionToken } from "./contracts.ts";
import * as imageReferences from "./image-references.ts";

const prepare = () => {
  const di = createContainer("main");
  const logWarning = vi.fn();
  substitute(di, logWarningInjectionToken, logWarning);
  di.register(
    imageReferences.parseFullImageAndTagInjectable,
    imageReferences.getImageMatchDigestTagInjectable,
    imageReferences.parseImageNameInjectable,
  );

  return { parse: di.inject(parseImageNameInjectionToken), logWarning };
};

const digest = `sha256:${"a".repeat(64)}`;

// "host:5000" has no slash, so 5000 is a tag there. Port 443 vanishes because it is the default of
// https, and a digest takes the place of the tag in the id.
it.each([
  ["nginx", "nginx:latest", { image: "nginx", tag: "latest" }],
  ["team/app:1.2", "team/app:1.2", { repository: "team", image: "app", tag: "1.2" }],
  ["host:5000", "host:5000", { image: "host", tag: "5000" }],
  [
    "localhost:5000/team/App",
    "localhost:5000/team/App:latest",
    { registry: "localhost", port: 5000, repository: "team", image: "App", tag: "latest" },
  ],
  [
    "REG:5000/p/q/app",
    "reg:5000/p/q/app:latest",
    { registry: "reg", port: 5000, repository: "p", image: "q", tag: "latest" },
  ],
  ["a/b/c:2", "a/b/c:2", { registry: "a", repository: "b", image: "c", tag: "2" }],
  [
    "reg.corp:443/app",
    "reg.corp/app:latest",
    { registry: "reg.corp", image: "app", tag: "latest" },
  ],
  [
    `index.docker.io/library/nginx@${digest}`,
    `docker.io/library/nginx@${digest}`,
    { registry: "docker.io", repository: "library", image: "nginx", digest },
  ],
  [
    `host:5000/a:1@${digest}`,
    `host:5000/a@${digest}`,
    { registry: "host", port: 5000, image: "a", tag: "1", digest },
  ],
])("reads %s", (reference, imageId, parts) => {
  const { parse } = prepare();
  const { imageName: _, imageWithRepository: __, ...parsed } = parse(reference);

  // The round trip through JSON drops undefined fields, so a row names just the parts that were
  // found.
  expect(JSON.parse(JSON.stringify(parsed))).toEqual({ imageId, ...parts });
  // Compares identity and not content: the second call has to come from the cache.
  expect(parse(reference)).toBe(parse(reference));
});

// Bad characters and bad hosts are passed over in silence, while a bare "@", a bad tag or too many
// colons are logged.
it.each([
  ["", false],
  ["two words", false],
  ["nginx@", true],
  ["nginx:-1", true],
  [`nginx:${"1".repeat(129)}`, true],
  ["a:1/b:2/c:3:4", true],
  ["1.2.3.4.5/app", false],
  ["10.1/app", false],
  ["reg.corp/../app", false],
  ["../app", false],
  ["reg.corp//app", false],
  ["host:99999/app", false],
])("takes %j for no image", (reference, isWarnedOf) => {
  const { parse, logWarning } = prepare();

  expect(parse(reference)).toMatchObject({ imageId: "", imageName: "", registry: undefined });
  // Asks for more than zero calls because "a:1/b:2/c:3:4" is logged twice: for its colons, then
  // for the name that is missing as a result.
  expect(logWarning.mock.calls.length > 0).toBe(isWarnedOf);
});
