import { expect, it } from "vitest";
import { Deployment } from "#kube/kinds/deployment/deployment.ts";
import { Ingress } from "#kube/kinds/ingress/ingress.ts";
import { Service } from "#kube/kinds/service/service.ts";
import { Application } from "./application.ts";
import { getNetworkDependencies } from "./network-dependencies.ts";

const getService = (name: string, selector?: object) =>
  new Service({ metadata: { name }, spec: { selector } });
const toBackend = (name: string) => ({ service: { name, port: { number: 80 } } });
const getIngress = (name: string, spec: object) => new Ingress({ metadata: { name }, spec });

it("finds what leads to an application", () => {
  const labels = { app: "shop", tier: "web" };
  const application = new Application({
    metadata: { name: "shop" },
    spec: { workloads: [new Deployment({ spec: { template: { metadata: { labels } } } })] },
  });

  const { services, ingresses } = getNetworkDependencies(application, {
    services: [
      getService("shop", { app: "shop" }),
      getService("other", { app: "shop", tier: "database" }),
      getService("outside"),
    ],
    ingresses: [
      getIngress("by-rule", { rules: [{ http: { paths: [{ backend: toBackend("shop") }] } }] }),
      getIngress("by-default", { defaultBackend: toBackend("shop") }),
      getIngress("elsewhere", { defaultBackend: toBackend("other") }),
    ],
  });

  expect(services.map((service) => service.getName())).toEqual(["shop"]);
  expect(ingresses.map((ingress) => ingress.getName())).toEqual(["by-rule", "by-default"]);
});
