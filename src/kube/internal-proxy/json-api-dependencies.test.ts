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
      ),
  );

  const read = async (path: string, megabytes: number) => {
    left = megabytes;

    return unwrapResult(await fetch(`https://cluster${path}`)).text();
  };

  expect(await read("/api/v1/namespaces/proxy/pods", 80)).toMatchObject({ isOk: true });

  for (const path of ["/apis", "/api/v1/namespaces/his/services/metrics:9090/proxy/api/v1/query"]) {
    expect(await read(path, 1e9)).toMatchObject({
      error: { message: "The answer is larger than 64 MB" },
    });
  }
});
