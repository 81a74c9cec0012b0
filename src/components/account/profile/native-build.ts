import { useEffect, useState } from "react";
import { phonePlugin } from "@/platform/host";

/** The build number of the phone app around the client; null where there is none. */
export function useNativeBuild(): string | null {
  const [build, setBuild] = useState<string | null>(null);
  useEffect(() => {
    phonePlugin("App")
      ?.getInfo()
      .then(
        (app) => setBuild(app.build || null),
        () => {}, // the number is only shown: the page does without
      );
  }, []);
  return build;
}
