/**
 * Holds the SQL that creates the GridNova database, along with two pieces the saved queries reuse.
 * The share expression is nested in the monthly query, and that query in a view, so each constant
 * must be declared before the one that embeds it. The share divides renewable output by total
 * output: 300 of 800 MWh gives 37.5. NULLIF makes it null when the total is 0.
 */
export const RENEWABLE_SHARE_SQL = `ROUND(100.0 * SUM(CASE WHEN pp.IsRenewable = 1 THEN dg.OutputMWh ELSE 0 END)
    / NULLIF(SUM(dg.OutputMWh), 0), 1) AS RenewableSharePct`

/**
 * The closing semicolon also ends the CREATE VIEW statement in SCHEMA; without it the next view
 * would run into this one. Gas and nuclear fall under conventional. The three totals are rounded
 * separately, so the two parts may differ slightly from the whole.
 */
export const MONTHLY_RENEWABLE_SQL = `SELECT
  dg.Month,
  ROUND(SUM(CASE WHEN pp.IsRenewable = 1 THEN dg.OutputMWh ELSE 0 END), 1) AS RenewableMWh,
  ROUND(SUM(CASE WHEN pp.IsRenewable = 0 THEN dg.OutputMWh ELSE 0 END), 1) AS ConventionalMWh,
  ROUND(SUM(dg.OutputMWh), 1) AS TotalMWh,
  ${RENEWABLE_SHARE_SQL}
FROM DailyGeneration dg
INNER JOIN PowerPlants pp ON pp.PlantID = dg.PlantID
GROUP BY dg.Month
ORDER BY dg.Month ASC;`

/**
 * Tables are created parents first, then indexes, then the views that join them. Quarter and Month
 * are stored beside GenDate so queries can group on them directly; whoever writes a row must
 * derive all three from the same day. Substations and outages likewise repeat the zone and plant
 * ids, and the foreign keys check only that each id exists, not that they belong together; the
 * seeder ensures that by copying them from the parent row. vw_PlantFleetSummary has the columns of
 * the plant-map query plus the average capacity factor, and omits plants without generation.
 */
export const SCHEMA = `
CREATE TABLE GridZones (
  GridZoneID INTEGER PRIMARY KEY,
  GridZoneName TEXT NOT NULL UNIQUE,
  Region TEXT NOT NULL,
  PeakCapacityMW INTEGER NOT NULL,
  RenewableTargetPct REAL NOT NULL
);

CREATE TABLE PowerPlants (
  PlantID INTEGER PRIMARY KEY,
  GridZoneID INTEGER NOT NULL,
  PlantName TEXT NOT NULL,
  EnergySource TEXT NOT NULL,
  IsRenewable INTEGER NOT NULL,
  City TEXT NOT NULL,
  State TEXT NOT NULL,
  Region TEXT NOT NULL,
  Latitude REAL NOT NULL,
  Longitude REAL NOT NULL,
  NameplateMW REAL NOT NULL,
  CommissionYear INTEGER NOT NULL,
  PlantStatus TEXT NOT NULL,
  FOREIGN KEY (GridZoneID) REFERENCES GridZones(GridZoneID)
);

CREATE TABLE Substations (
  SubstationID INTEGER PRIMARY KEY,
  GridZoneID INTEGER NOT NULL,
  PlantID INTEGER NOT NULL,
  SubstationCode TEXT NOT NULL UNIQUE,
  VoltageKV INTEGER NOT NULL,
  TransformerCount INTEGER NOT NULL,
  LoadUtilizationPct REAL NOT NULL,
  FOREIGN KEY (GridZoneID) REFERENCES GridZones(GridZoneID),
  FOREIGN KEY (PlantID) REFERENCES PowerPlants(PlantID)
);

CREATE TABLE DailyGeneration (
  GenID INTEGER PRIMARY KEY,
  PlantID INTEGER NOT NULL,
  GenDate TEXT NOT NULL,
  Quarter TEXT NOT NULL,
  Month TEXT NOT NULL,
  OutputMWh REAL NOT NULL,
  CapacityFactorPct REAL NOT NULL,
  WholesalePricePerMWh REAL NOT NULL,
  GenerationRevenue REAL NOT NULL,
  DispatchStatus TEXT NOT NULL,
  FOREIGN KEY (PlantID) REFERENCES PowerPlants(PlantID)
);

CREATE TABLE OutageEvents (
  OutageID INTEGER PRIMARY KEY,
  GridZoneID INTEGER NOT NULL,
  SubstationID INTEGER NOT NULL,
  PlantID INTEGER NOT NULL,
  OutageDate TEXT NOT NULL,
  OutageCause TEXT NOT NULL,
  CustomersAffected INTEGER NOT NULL,
  DurationMinutes INTEGER NOT NULL,
  CustomerOutageMinutes INTEGER NOT NULL,
  FOREIGN KEY (GridZoneID) REFERENCES GridZones(GridZoneID),
  FOREIGN KEY (SubstationID) REFERENCES Substations(SubstationID),
  FOREIGN KEY (PlantID) REFERENCES PowerPlants(PlantID)
);

CREATE INDEX idx_PowerPlants_Zone ON PowerPlants(GridZoneID);
CREATE INDEX idx_PowerPlants_Source ON PowerPlants(EnergySource);
CREATE INDEX idx_Substations_Zone ON Substations(GridZoneID);
CREATE INDEX idx_DailyGeneration_Date ON DailyGeneration(GenDate);
CREATE INDEX idx_DailyGeneration_Plant ON DailyGeneration(PlantID);
CREATE INDEX idx_DailyGeneration_Quarter ON DailyGeneration(Quarter);
CREATE INDEX idx_OutageEvents_Date ON OutageEvents(OutageDate);
CREATE INDEX idx_OutageEvents_Zone ON OutageEvents(GridZoneID);

CREATE VIEW vw_MonthlyRenewableMix AS
${MONTHLY_RENEWABLE_SQL}

CREATE VIEW vw_PlantFleetSummary AS
SELECT
  pp.PlantID,
  pp.PlantName,
  pp.EnergySource,
  gz.GridZoneName,
  pp.City,
  pp.State,
  pp.Latitude,
  pp.Longitude,
  pp.NameplateMW,
  pp.PlantStatus,
  ROUND(SUM(dg.OutputMWh), 1) AS TotalMWh,
  ROUND(AVG(dg.CapacityFactorPct), 1) AS AvgCapacityFactorPct
FROM PowerPlants pp
INNER JOIN GridZones gz ON gz.GridZoneID = pp.GridZoneID
INNER JOIN DailyGeneration dg ON dg.PlantID = pp.PlantID
GROUP BY pp.PlantID, pp.PlantName, pp.EnergySource, gz.GridZoneName, pp.City, pp.State,
  pp.Latitude, pp.Longitude, pp.NameplateMW, pp.PlantStatus
ORDER BY TotalMWh DESC;`
