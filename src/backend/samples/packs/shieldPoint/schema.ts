/** Claims are summed for each policy first, so that its premium counts once; they span 35 months of premiums. */
export const LOSS_RATIO_SQL = `SELECT
  p.PolicyLine,
  COUNT(DISTINCT p.PolicyID) AS PolicyCount,
  ROUND(SUM(p.AnnualPremium) * 35 / 12.0, 2) AS EarnedPremium,
  ROUND(COALESCE(SUM(c_agg.TotalPayout), 0), 2) AS TotalPayout,
  ROUND(100.0 * COALESCE(SUM(c_agg.TotalPayout), 0) / NULLIF(SUM(p.AnnualPremium) * 35 / 12.0, 0), 2) AS LossRatioPct
FROM Policies p
LEFT JOIN (
  SELECT PolicyID, SUM(PayoutAmount) AS TotalPayout
  FROM Claims
  GROUP BY PolicyID
) c_agg ON c_agg.PolicyID = p.PolicyID
GROUP BY p.PolicyLine
ORDER BY LossRatioPct DESC;`

/**
 * Parent tables come before those that refer to them, and the views come last because they read
 * the tables. `LOSS_RATIO_SQL` brings its own closing semicolon, which ends the first view;
 * without it the next CREATE VIEW would run into it. In that view a policy with a premium of 1,200
 * earns 1,200 * 35 / 12 = 3,500, so payouts of 700 make 20%. Policies without claims still add
 * their premium. Dates are text and must begin with year and month, since the queries cut out the
 * month as the first seven characters.
 */
export const SCHEMA = `
CREATE TABLE Agents (
  AgentID INTEGER PRIMARY KEY,
  AgentName TEXT NOT NULL,
  AgencyName TEXT NOT NULL,
  Region TEXT NOT NULL,
  State TEXT NOT NULL,
  ChannelTier TEXT NOT NULL,
  CommissionPct REAL NOT NULL,
  TargetPremiumK REAL NOT NULL
);

CREATE TABLE Policyholders (
  PolicyholderID INTEGER PRIMARY KEY,
  FullName TEXT NOT NULL,
  City TEXT NOT NULL,
  State TEXT NOT NULL,
  Region TEXT NOT NULL,
  Latitude REAL NOT NULL,
  Longitude REAL NOT NULL,
  RiskSegment TEXT NOT NULL
);

CREATE TABLE Policies (
  PolicyID INTEGER PRIMARY KEY,
  PolicyholderID INTEGER NOT NULL,
  AgentID INTEGER NOT NULL,
  PolicyLine TEXT NOT NULL,
  EffectiveDate TEXT NOT NULL,
  AnnualPremium REAL NOT NULL,
  Deductible REAL NOT NULL,
  CoverageLimit REAL NOT NULL,
  PolicyStatus TEXT NOT NULL,
  FOREIGN KEY (PolicyholderID) REFERENCES Policyholders(PolicyholderID),
  FOREIGN KEY (AgentID) REFERENCES Agents(AgentID)
);

CREATE TABLE Claims (
  ClaimID INTEGER PRIMARY KEY,
  PolicyID INTEGER NOT NULL,
  FiledDate TEXT NOT NULL,
  CauseOfLoss TEXT NOT NULL,
  SeverityBand TEXT NOT NULL,
  Region TEXT NOT NULL,
  State TEXT NOT NULL,
  IncidentLat REAL NOT NULL,
  IncidentLon REAL NOT NULL,
  ClaimAmount REAL NOT NULL,
  PayoutAmount REAL NOT NULL,
  ClaimStatus TEXT NOT NULL,
  FOREIGN KEY (PolicyID) REFERENCES Policies(PolicyID)
);

CREATE TABLE ClaimAdjustments (
  AdjustmentID INTEGER PRIMARY KEY,
  ClaimID INTEGER NOT NULL,
  AdjustedDate TEXT NOT NULL,
  AdjusterName TEXT NOT NULL,
  ReserveDelta REAL NOT NULL,
  SettlementDays INTEGER NOT NULL,
  AdjustmentType TEXT NOT NULL,
  FOREIGN KEY (ClaimID) REFERENCES Claims(ClaimID)
);

CREATE INDEX idx_Shield_Agents_Region ON Agents(Region);
CREATE INDEX idx_Shield_Policyholders_State ON Policyholders(State);
CREATE INDEX idx_Shield_Policies_Holder ON Policies(PolicyholderID);
CREATE INDEX idx_Shield_Policies_Agent ON Policies(AgentID);
CREATE INDEX idx_Shield_Policies_Line ON Policies(PolicyLine);
CREATE INDEX idx_Shield_Claims_Policy ON Claims(PolicyID);
CREATE INDEX idx_Shield_Claims_Date ON Claims(FiledDate);
CREATE INDEX idx_Shield_Claims_Cause ON Claims(CauseOfLoss);
CREATE INDEX idx_Shield_Adj_Claim ON ClaimAdjustments(ClaimID);

CREATE VIEW vw_LossRatioByLine AS
${LOSS_RATIO_SQL}

CREATE VIEW vw_ClaimSeverityMatrix AS
SELECT
  p.PolicyLine,
  c.CauseOfLoss,
  c.Region,
  c.SeverityBand,
  COUNT(c.ClaimID) AS ClaimCount,
  ROUND(SUM(c.PayoutAmount), 2) AS TotalPayout,
  ROUND(AVG(c.PayoutAmount), 2) AS AvgSeverity
FROM Claims c
INNER JOIN Policies p ON p.PolicyID = c.PolicyID
GROUP BY p.PolicyLine, c.CauseOfLoss, c.Region, c.SeverityBand
ORDER BY TotalPayout DESC;`
