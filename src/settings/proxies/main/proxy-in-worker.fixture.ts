import { parentPort } from "node:worker_threads";
import { createCertificate, startHttpProxy, startHttpsServer } from "./proxies.fixture.ts";

const certificate = await createCertificate();

parentPort?.postMessage({
  proxyPort: (await startHttpProxy("me:p@ss")).port,
  port: await startHttpsServer((_, answer) => answer.end("secure"), certificate),
});
