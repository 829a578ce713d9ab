import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { createNodeFetchHeadersInjectionToken } from "#core/fetch/contracts.ts";
import { loggerInjectionToken } from "#core/logging/contracts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { substitute } from "#testing/overrides.ts";
import { getJsonApiDependencies } from "./json-api-dependencies.ts";

const megabyte = new Uint8Array(1024 * 1024).fill(32);

it("reads large lists of a cluster as a whole, and no other answer without an end", async () => {
  const di = createContainer("main");
  substitute(di, createNodeFetchHeadersInjectionToken, (() => new Headers()) as never);
  substitute(di, loggerInjectionToken, {} as never);
  let left = 0;
  let status = 200;
  const { fetch } = getJsonApiDependencies(
    di as never,
    async () =>
      new Response(
        new ReadableStream({
          pull: (controller) => {
            left -= 1;

            return left < 0 ? controller.close() : controller.enqueue(megabyte);
          },
        }),
        { status },
      ),
  );

  const read = async (path: string, megabytes: number, method = "get") => {
    left = megabytes;

    return unwrapResult(await fetch(`https://cluster${path}`, { method })).text();
  };

  const pods = "/api/v1/namespaces/proxy/pods";
  expect(await read(pods, 80)).toMatchObject({ isOk: true });

  const tooLarge = { error: { message: "The answer is larger than 64 MB" } };
  const query = "/api/v1/namespaces/his/services/metrics:9090/proxy/api/v1/query";
  expect(await read("/apis", 1e9)).toMatchObject(tooLarge);
  expect(await read(query, 1e9)).toMatchObject(tooLarge);
  expect(await read(pods, 1e9, "post")).toMatchObject(tooLarge);
  status = 500;
  expect(await read(pods, 1e9)).toMatchObject(tooLarge);
});
