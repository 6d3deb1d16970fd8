/**
 * Creates the freight tables, indexes and two views as one SQL script. Parent tables come before
 * those that reference them, and the views come last because they join the tables. A shipment
 * points to a hub, a carrier and a route, and a delivery event reaches all three through its
 * shipment. vw_StateFreightSummary divides total cost by total miles, so long lanes weigh more
 * than in a mean of ratios. vw_DelayRootCause has one row per event, so a shipment's FreightCost
 * repeats for each of its events and must not simply be summed there. Dates are stored as text.
 */
export const SCHEMA = `
CREATE TABLE Warehouses (
  WarehouseID INTEGER PRIMARY KEY,
  WarehouseCode TEXT NOT NULL UNIQUE,
  WarehouseName TEXT NOT NULL,
  City TEXT NOT NULL,
  State TEXT NOT NULL,
  Region TEXT NOT NULL,
  Latitude REAL NOT NULL,
  Longitude REAL NOT NULL,
  DockCount INTEGER NOT NULL
);

CREATE TABLE Carriers (
  CarrierID INTEGER PRIMARY KEY,
  CarrierName TEXT NOT NULL,
  Mode TEXT NOT NULL,
  ContractTier TEXT NOT NULL,
  BaseRatePerMile REAL NOT NULL
);

CREATE TABLE Routes (
  RouteID INTEGER PRIMARY KEY,
  OriginWarehouseID INTEGER NOT NULL,
  RouteCode TEXT NOT NULL UNIQUE,
  DestCity TEXT NOT NULL,
  DestState TEXT NOT NULL,
  DestRegion TEXT NOT NULL,
  DistanceMiles INTEGER NOT NULL,
  TargetTransitDays INTEGER NOT NULL,
  FOREIGN KEY (OriginWarehouseID) REFERENCES Warehouses(WarehouseID)
);

CREATE TABLE Shipments (
  ShipmentID INTEGER PRIMARY KEY,
  WarehouseID INTEGER NOT NULL,
  CarrierID INTEGER NOT NULL,
  RouteID INTEGER NOT NULL,
  DispatchDate TEXT NOT NULL,
  DeliveryDate TEXT NOT NULL,
  PriorityTier TEXT NOT NULL,
  WeightLbs INTEGER NOT NULL,
  FreightCost REAL NOT NULL,
  TransitDays INTEGER NOT NULL,
  OnTimeFlag INTEGER NOT NULL,
  OnTimePct REAL NOT NULL,
  FOREIGN KEY (WarehouseID) REFERENCES Warehouses(WarehouseID),
  FOREIGN KEY (CarrierID) REFERENCES Carriers(CarrierID),
  FOREIGN KEY (RouteID) REFERENCES Routes(RouteID)
);

CREATE TABLE DeliveryEvents (
  EventID INTEGER PRIMARY KEY,
  ShipmentID INTEGER NOT NULL,
  EventDate TEXT NOT NULL,
  EventType TEXT NOT NULL,
  DelayReason TEXT NOT NULL,
  DelayHours REAL NOT NULL,
  PenaltyCost REAL NOT NULL,
  FOREIGN KEY (ShipmentID) REFERENCES Shipments(ShipmentID)
);

CREATE INDEX idx_Routes_OriginWarehouseID ON Routes(OriginWarehouseID);
CREATE INDEX idx_Routes_DestState ON Routes(DestState);
CREATE INDEX idx_Shipments_WarehouseID ON Shipments(WarehouseID);
CREATE INDEX idx_Shipments_CarrierID ON Shipments(CarrierID);
CREATE INDEX idx_Shipments_RouteID ON Shipments(RouteID);
CREATE INDEX idx_Shipments_DispatchDate ON Shipments(DispatchDate);
CREATE INDEX idx_DeliveryEvents_ShipmentID ON DeliveryEvents(ShipmentID);
CREATE INDEX idx_DeliveryEvents_DelayReason ON DeliveryEvents(DelayReason);

CREATE VIEW vw_StateFreightSummary AS
SELECT
  r.DestState AS State,
  r.DestRegion AS Region,
  COUNT(s.ShipmentID) AS ShipmentCount,
  ROUND(SUM(s.FreightCost), 2) AS TotalFreightSpend,
  ROUND(AVG(s.OnTimePct), 1) AS OnTimeDeliveryPct,
  ROUND(SUM(s.FreightCost) / NULLIF(SUM(r.DistanceMiles), 0), 2) AS AvgCostPerMile
FROM Shipments s
INNER JOIN Routes r ON r.RouteID = s.RouteID
GROUP BY r.DestState, r.DestRegion;

CREATE VIEW vw_DelayRootCause AS
SELECT
  e.EventID,
  e.EventDate,
  c.CarrierName,
  c.Mode,
  w.Region AS OriginRegion,
  w.WarehouseName,
  e.DelayReason,
  e.EventType,
  s.PriorityTier,
  e.DelayHours,
  e.PenaltyCost,
  s.FreightCost
FROM DeliveryEvents e
INNER JOIN Shipments s ON s.ShipmentID = e.ShipmentID
INNER JOIN Carriers c ON c.CarrierID = s.CarrierID
INNER JOIN Warehouses w ON w.WarehouseID = s.WarehouseID;`
