/*
 * Measures how long it takes to parse and merge the logs of ten pods, and to search their lines.
 */
import { test } from "vitest";
import type { LogLine } from "./contracts.ts";
import { mergeLines } from "./merge-lines.ts";
import { createLineParser } from "./parse-lines.ts";
import { countMatches, toPattern } from "./search-lines.ts";

const createLog = (pod: number) =>
  Array.from({ length: 10_000 }, (_, index) => {
    // Each pod writes every 10 milliseconds, shifted by its number: pod 3 at 3, 13 and 23. Merging
    // therefore has to interleave the logs line by line.
    const time = new Date(Date.UTC(2026, 2, 1) + index * 10 + pod).toISOString();

    return `${time.replace("Z", "123456Z")} level=info msg="answered" path=/orders/${index} pod=${pod}\n`;
  }).join("");

const logs = Array.from({ length: 10 }, (_, pod) => createLog(pod));

const read = (): readonly LogLine[] =>
  logs
    .map((log, pod) => createLineParser({ podName: `web-${pod}`, containerName: "web" }).push(log))
    .reduce(mergeLines);

test("100,000 log lines of ten pods", async ({ bench }) => {
  // Read once beforehand, so that the searches are measured alone.
  const lines = read();
  const search = (text: string) => {
    const pattern = toPattern({ text, strictCase: false, regExp: false }) as RegExp;
    lines.map(({ content }) => countMatches(content, pattern));
  };

  await bench.compare(
    bench("read in order", () => {
      read();
    }),
    bench("searched for what stands in every line", () => search("INFO")),
    bench("searched for what stands in one", () => search("/orders/9999")),
    { iterations: 10, time: 0 },
  );
});
