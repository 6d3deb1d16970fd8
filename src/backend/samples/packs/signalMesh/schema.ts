/**
 * Holds the SQLite script that builds a telecom database: towers and plans at the top, with
 * subscribers, usage readings and incidents pointing at them by foreign key, so towers and plans
 * have to be inserted first when keys are enforced. vw_TowerReliabilitySummary starts from
 * CellTowers with a LEFT JOIN, so a tower without incidents keeps its row, with 0 incidents, 0
 * downtime and a latency of 18.0; other latencies are averaged from incidents, not from
 * UsageMetrics. vw_IncidentDowntimeDrivers joins on primary keys, so an incident gives one row at
 * most and its minutes and credits can be summed without double counting.
 */
export const SCHEMA = `
CREATE TABLE CellTowers (
  TowerID INTEGER PRIMARY KEY,
  TowerCode TEXT NOT NULL UNIQUE,
  TowerName TEXT NOT NULL,
  TowerType TEXT NOT NULL,
  City TEXT NOT NULL,
  State TEXT NOT NULL,
  Region TEXT NOT NULL,
  Latitude REAL NOT NULL,
  Longitude REAL NOT NULL,
  CapacityGbps INTEGER NOT NULL,
  InstallYear INTEGER NOT NULL
);

CREATE TABLE ServicePlans (
  PlanID INTEGER PRIMARY KEY,
  PlanName TEXT NOT NULL,
  PlanTier TEXT NOT NULL,
  MonthlyRate REAL NOT NULL,
  SlaUptimePct REAL NOT NULL
);

CREATE TABLE Subscribers (
  SubscriberID INTEGER PRIMARY KEY,
  TowerID INTEGER NOT NULL,
  PlanID INTEGER NOT NULL,
  AccountName TEXT NOT NULL,
  City TEXT NOT NULL,
  State TEXT NOT NULL,
  Region TEXT NOT NULL,
  Status TEXT NOT NULL,
  ActivationDate TEXT NOT NULL,
  FOREIGN KEY (TowerID) REFERENCES CellTowers(TowerID),
  FOREIGN KEY (PlanID) REFERENCES ServicePlans(PlanID)
);

CREATE TABLE UsageMetrics (
  MetricID INTEGER PRIMARY KEY,
  TowerID INTEGER NOT NULL,
  MetricDate TEXT NOT NULL,
  AvgLatencyMs REAL NOT NULL,
  PacketLossPct REAL NOT NULL,
  UptimePct REAL NOT NULL,
  DataTrafficTB REAL NOT NULL,
  FOREIGN KEY (TowerID) REFERENCES CellTowers(TowerID)
);

CREATE TABLE NetworkIncidents (
  IncidentID INTEGER PRIMARY KEY,
  TowerID INTEGER NOT NULL,
  PlanID INTEGER NOT NULL,
  IncidentDate TEXT NOT NULL,
  CauseCategory TEXT NOT NULL,
  Severity TEXT NOT NULL,
  DowntimeMinutes INTEGER NOT NULL,
  MttrMinutes INTEGER NOT NULL,
  AvgLatencyMs REAL NOT NULL,
  ImpactedSubscribers INTEGER NOT NULL,
  SlaBreached INTEGER NOT NULL,
  SlaCreditCost REAL NOT NULL,
  FOREIGN KEY (TowerID) REFERENCES CellTowers(TowerID),
  FOREIGN KEY (PlanID) REFERENCES ServicePlans(PlanID)
);

CREATE INDEX idx_Telco_Subs_Tower ON Subscribers(TowerID);
CREATE INDEX idx_Telco_Subs_Plan ON Subscribers(PlanID);
CREATE INDEX idx_Telco_Usage_Tower ON UsageMetrics(TowerID);
CREATE INDEX idx_Telco_Usage_Date ON UsageMetrics(MetricDate);
CREATE INDEX idx_Telco_Inc_Tower ON NetworkIncidents(TowerID);
CREATE INDEX idx_Telco_Inc_Plan ON NetworkIncidents(PlanID);
CREATE INDEX idx_Telco_Inc_Date ON NetworkIncidents(IncidentDate);

CREATE VIEW vw_TowerReliabilitySummary AS
SELECT
  t.TowerID, t.TowerCode, t.TowerName, t.TowerType, t.City, t.State, t.Region,
  COUNT(n.IncidentID) AS IncidentCount,
  COALESCE(SUM(n.DowntimeMinutes), 0) AS TotalDowntimeMin,
  ROUND(COALESCE(AVG(n.MttrMinutes), 0), 1) AS AvgMttrMin,
  ROUND(COALESCE(AVG(n.AvgLatencyMs), 18.0), 1) AS AvgLatencyMs,
  ROUND(COALESCE(SUM(n.SlaCreditCost), 0), 2) AS TotalSlaCredits
FROM CellTowers t
LEFT JOIN NetworkIncidents n ON n.TowerID = t.TowerID
GROUP BY t.TowerID, t.TowerCode, t.TowerName, t.TowerType, t.City, t.State, t.Region;

CREATE VIEW vw_IncidentDowntimeDrivers AS
SELECT
  t.Region, t.State, t.TowerType,
  n.CauseCategory, n.Severity, p.PlanTier,
  n.IncidentDate, n.DowntimeMinutes, n.MttrMinutes, n.SlaCreditCost
FROM NetworkIncidents n
INNER JOIN CellTowers t ON t.TowerID = n.TowerID
INNER JOIN ServicePlans p ON p.PlanID = n.PlanID;`
