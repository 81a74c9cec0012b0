import { configure } from "@testing-library/react";
import { inject } from "vitest";

configure({ asyncUtilTimeout: inject("waitingLimitMs") });

// files that run one after the other share a browser: what one leaves behind is none of the next one's business
localStorage.clear();
sessionStorage.clear();
