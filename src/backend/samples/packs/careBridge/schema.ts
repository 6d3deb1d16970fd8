/**
 * Holds the CareBridge table definitions, indexes and views, along with SQL text shared between
 * them. This fragment supplies the outcome columns for both views, so their rounding and rate
 * formula cannot drift apart. It needs Encounters aliased as e and a grouped statement around it.
 * Readmitted30Day is stored as 0 or 1, so its sum is the number of readmissions: 3 in 20
 * encounters give 15.0.
 */
const OUTCOMES_SQL = `COUNT(e.EncounterID) AS EncounterCount,
  ROUND(AVG(e.LengthOfStayDays), 2) AS AvgLosDays,
  ROUND(SUM(e.TotalCost), 2) AS TotalClinicalCost,
  ROUND(100.0 * SUM(e.Readmitted30Day) / COUNT(e.EncounterID), 1) AS ReadmissionRatePct`

/**
 * DISTINCT counts a patient once per state however many visits there were, while someone treated
 * in two states counts in both, so PatientCount must not be added up across states. The closing
 * semicolon also ends the view that embeds this text.
 */
export const STATE_VOLUME_SQL = `SELECT
  f.State,
  f.Region,
  COUNT(DISTINCT e.PatientID) AS PatientCount,
  ${OUTCOMES_SQL}
FROM Encounters e
INNER JOIN Facilities f ON f.FacilityID = e.FacilityID
GROUP BY f.State, f.Region
ORDER BY EncounterCount DESC;`

/**
 * Referenced tables are created before Providers and Encounters, and the views follow the tables
 * they read. The seeder has to supply the NOT NULL columns, which is why an encounter without
 * readmission stores the cause 'None' and not a null. AdmitDate is text whose first seven
 * characters form the month used for grouping.
 */
export const SCHEMA = `
CREATE TABLE Facilities (
  FacilityID INTEGER PRIMARY KEY,
  FacilityName TEXT NOT NULL,
  FacilityType TEXT NOT NULL,
  City TEXT NOT NULL,
  State TEXT NOT NULL,
  Region TEXT NOT NULL,
  Latitude REAL NOT NULL,
  Longitude REAL NOT NULL,
  BedCount INTEGER NOT NULL
);

CREATE TABLE Departments (
  DepartmentID INTEGER PRIMARY KEY,
  DepartmentName TEXT NOT NULL UNIQUE,
  DepartmentCode TEXT NOT NULL UNIQUE,
  CostCenter TEXT NOT NULL,
  AcuityLevel TEXT NOT NULL
);

CREATE TABLE Providers (
  ProviderID INTEGER PRIMARY KEY,
  FacilityID INTEGER NOT NULL,
  DepartmentID INTEGER NOT NULL,
  ProviderName TEXT NOT NULL,
  Specialty TEXT NOT NULL,
  YearsExperience INTEGER NOT NULL,
  FOREIGN KEY (FacilityID) REFERENCES Facilities(FacilityID),
  FOREIGN KEY (DepartmentID) REFERENCES Departments(DepartmentID)
);

CREATE TABLE Patients (
  PatientID INTEGER PRIMARY KEY,
  PatientCode TEXT NOT NULL UNIQUE,
  AgeBand TEXT NOT NULL,
  PayerType TEXT NOT NULL,
  State TEXT NOT NULL,
  RiskTier TEXT NOT NULL
);

CREATE TABLE Encounters (
  EncounterID INTEGER PRIMARY KEY,
  PatientID INTEGER NOT NULL,
  FacilityID INTEGER NOT NULL,
  DepartmentID INTEGER NOT NULL,
  ProviderID INTEGER NOT NULL,
  AdmitDate TEXT NOT NULL,
  AdmissionType TEXT NOT NULL,
  DiagnosisGroup TEXT NOT NULL,
  LengthOfStayDays REAL NOT NULL,
  TotalCost REAL NOT NULL,
  ReimbursedAmount REAL NOT NULL,
  Readmitted30Day INTEGER NOT NULL,
  ReadmissionCause TEXT NOT NULL,
  FOREIGN KEY (PatientID) REFERENCES Patients(PatientID),
  FOREIGN KEY (FacilityID) REFERENCES Facilities(FacilityID),
  FOREIGN KEY (DepartmentID) REFERENCES Departments(DepartmentID),
  FOREIGN KEY (ProviderID) REFERENCES Providers(ProviderID)
);

CREATE INDEX idx_Facilities_State ON Facilities(State);
CREATE INDEX idx_Providers_Facility ON Providers(FacilityID);
CREATE INDEX idx_Providers_Department ON Providers(DepartmentID);
CREATE INDEX idx_Patients_State ON Patients(State);
CREATE INDEX idx_Encounters_AdmitDate ON Encounters(AdmitDate);
CREATE INDEX idx_Encounters_Facility ON Encounters(FacilityID);
CREATE INDEX idx_Encounters_Department ON Encounters(DepartmentID);
CREATE INDEX idx_Encounters_Patient ON Encounters(PatientID);

CREATE VIEW vw_ClinicalDepartmentMetrics AS
SELECT
  d.DepartmentName,
  d.AcuityLevel,
  ${OUTCOMES_SQL}
FROM Encounters e
INNER JOIN Departments d ON d.DepartmentID = e.DepartmentID
GROUP BY d.DepartmentID, d.DepartmentName, d.AcuityLevel
ORDER BY TotalClinicalCost DESC;

CREATE VIEW vw_StateClinicalVolume AS
${STATE_VOLUME_SQL}`
