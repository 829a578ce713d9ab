import { playwright } from "@vitest/browser-playwright";
import { defineConfig } from "vitest/config";
import { findBrowser } from "#desktop/main/browser/find-browser.ts";
import { forWorkers } from "./tools/build-loaded-later.ts";
import { registerHostPackagesInTests } from "./tools/host-packages.ts";
import { loadMainInPages } from "./tools/load-main-in-pages.ts";

// Real windows take their time on a small machine, and so do real clusters.
const patience = {
  testTimeout: 120_000,
  hookTimeout: 60_000,
  expect: { poll: { timeout: 30_000 } },
};

// What needs a cluster runs on the stand-in, and once more on a real one where there is one.
const onRealCluster = {
  test: {
    name: "cluster",
    include: ["{src,test}/**/*.cluster.test.ts"],
    benchmark: { include: ["{src,test}/**/*.cluster.bench.ts"] },
    globalSetup: "test/cluster/start-real-cluster.ts",
    ...patience,
  },
};

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: "node",
          include: ["{programs,src,test,tools}/**/*.test.ts"],
          benchmark: { include: ["{src,test}/**/*.bench.ts"] },
          ...patience,
        },
      },
      ...(process.env.TEST_CLUSTER ? [onRealCluster] : []),
      {
        plugins: [loadMainInPages(), registerHostPackagesInTests()],
        resolve: { alias: forWorkers },
        // Were it found only during the first run, the page under test would be reloaded for it.
        optimizeDeps: {
          include: [
            "@floating-ui/react-dom",
            "@noble/hashes/legacy.js",
            "@noble/hashes/sha2.js",
            "@noble/hashes/utils.js",
            "@tanstack/react-virtual",
            "chart.js",
            "chartjs-plugin-annotation",
            "chartjs-plugin-zoom",
            "dayjs",
            "dayjs/plugin/relativeTime.js",
            "dayjs/plugin/timezone.js",
            "dayjs/plugin/utc.js",
            "es-toolkit",
            "es-toolkit/compat",
            "gpt-tokenizer/encoding/o200k_base",
            "mobx",
            "mobx-react",
            "monaco-editor/editor/editor.api.js",
            "monaco-editor/editor/editor.worker.js",
            "monaco-editor/features/register.all.js",
            "monaco-editor/languages/definitions/yaml/register.js",
            "msgpackr",
            "path-to-regexp",
            "react",
            "react-datepicker",
            "react-dom",
            "react-dom/client",
            "react/jsx-runtime",
            "react-markdown",
            "react-select",
            "rehype-raw",
            "rehype-sanitize",
            "remark-gfm",
            "remark-parse",
            "remark-rehype",
            "semver",
            "unified",
            "yaml",
            "zod",
          ],
        },
        // Benchmarks take the libraries as users get them, and must not leave them to tests.
        cacheDir: `node_modules/.vite/${process.env.NODE_ENV ?? "test"}`,
        test: {
          name: "browser",
          include: ["src/**/*.test.tsx"],
          // A click waits for frames. A browser that shares its time with real windows, or with more of
          // its own pages, takes seconds to draw them.
          maxWorkers: 3,
          sequence: { groupOrder: 1 },
          ...patience,
          benchmark: { include: ["src/**/*.bench.tsx"] },
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({ launchOptions: { executablePath: findBrowser() } }),
            instances: [{ browser: "chromium" }],
          },
        },
      },
    ],
  },
});
