import type { PriceCatalogue } from "../node-pricer.ts";
import aws from "./catalogues/aws.json" with { type: "json" };
import azure from "./catalogues/azure.json" with { type: "json" };

// Large, and loaded with the first costs that are shown.

export const priceCatalogues: readonly PriceCatalogue[] = [aws, azure];
