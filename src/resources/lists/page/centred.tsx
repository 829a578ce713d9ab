import type { ReactNode } from "react";
import { Div } from "#ui/elements/elements.ts";

/** Stands in the middle of where rows would be. */
export const Centred = ({ children }: { readonly children: ReactNode }) => (
  <Div
    $flex={{ direction: "vertical", verticalAlign: "center", horizontalAlign: "center", gap: "xs" }}
    $padding="xl"
    $className="ListMessage"
  >
    {children}
  </Div>
);
