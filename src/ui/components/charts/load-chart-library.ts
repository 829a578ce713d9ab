import { useEffect, useState } from "react";

type ChartLibrary = typeof import("./chart-library.ts");

let loaded: ChartLibrary | undefined;
let loading: Promise<ChartLibrary> | undefined;

const loadChartLibrary = () => {
  loading ??= (async () => {
    loaded = await import("./chart-library.ts");

    return loaded;
  })();

  return loading;
};

/** The library that draws charts, as soon as it is loaded. */
export const useChartLibrary = (): ChartLibrary | undefined => {
  const [library, setLibrary] = useState(() => loaded);

  useEffect(() => {
    if (!library) {
      // A failure is reported as nobody handles it.
      void loadChartLibrary().then(setLibrary);
    }
  }, [library]);

  return library;
};
